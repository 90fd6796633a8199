import type { Routes } from '@/app/core/navigation/navigator';

/** Orders, payment, wallet and prize draw. */
export const orderPages = {
  '/order/my': () => import('@/app/modules/order/my/bindings/my_order_binding'),
  '/order/my/detail': () => import('@/app/modules/order/my/bindings/my_order_detail_binding'),
  '/order/square': () => import('@/app/modules/order/square/bindings/order_square_binding'),
  '/order/home-service/refund': () => import('@/app/modules/order/my/bindings/home_service_refund_binding'),
  '/order/mall/refund': () => import('@/app/modules/order/my/bindings/mall_refund_binding'),
  '/order/mall/refund/detail': () => import('@/app/modules/order/my/bindings/mall_refund_detail_binding'),
  '/order/comment': () => import('@/app/modules/order/my/bindings/order_comment_binding'),
  '/pay/pay': () => import('@/app/modules/pay/bindings/pay_binding'),
  '/pay/success/prize': () => import('@/app/modules/pay/bindings/pay_success_prize_binding'),
  '/wallet/home': () => import('@/app/modules/wallet/bindings/wallet_home_binding'),
  '/wallet/balance': () => import('@/app/modules/wallet/bindings/wallet_card_package_binding'),
  '/wallet/recharge': () => import('@/app/modules/wallet/bindings/wallet_recharge_binding'),
  '/wallet/withdraw': () => import('@/app/modules/wallet/bindings/wallet_withdraw_binding'),
  '/wallet/details': () => import('@/app/modules/wallet/bindings/wallet_details_binding'),
  '/wallet/income-details': () => import('@/app/modules/wallet/bindings/wallet_income_details_binding'),
  '/wallet/crystal-details': () => import('@/app/modules/wallet/bindings/crystal_records_binding'),
  '/blind-box': () => import('@/app/modules/blind_box/bindings/blind_box_binding'),
  '/blind-box/records': () => import('@/app/modules/blind_box/bindings/blind_box_records_binding'),
} satisfies Routes;
