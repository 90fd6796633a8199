import type { Routes } from '@/app/core/navigation/navigator';

/** Orders, payment, wallet and prize draw. */
export const orderPages: Routes = {
  '/pay/pay': () => import('@/app/modules/pay/bindings/pay_binding'),
  '/pay/success/prize': () => import('@/app/modules/pay/bindings/pay_success_prize_binding'),
};
