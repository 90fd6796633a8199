import type { Routes } from '@/app/core/navigation/navigator';

/** Settings, profile, security, followers, watch history. */
export const accountPages: Routes = {
  '/mine': () => import('@/app/modules/main_tab/bindings/mine_binding'),
  '/settings/pay-password': () => import('@/app/modules/settings/bindings/settings_pay_password_binding'),
};
