import type { Routes } from '@/app/core/navigation/navigator';

/** Shops, home services and what belongs to buying there. */
export const mallPages: Routes = {
  '/address/info': () => import('@/app/modules/address/bindings/address_info_binding'),
  '/mall/home-service': () => import('@/app/modules/local_mall/bindings/home_service_binding'),
  '/mall/service-list': () => import('@/app/modules/local_mall/bindings/service_list_binding'),
  '/mall/service-detail': () => import('@/app/modules/local_mall/bindings/service_detail_binding'),
  '/mall/confirm-order': () => import('@/app/modules/local_mall/bindings/confirm_order_binding'),
  '/mall/address-select': () => import('@/app/modules/local_mall/bindings/address_select_binding'),
  '/mall/coupon-select': () => import('@/app/modules/local_mall/bindings/coupon_select_binding'),
  '/mall/pay': () => import('@/app/modules/local_mall/bindings/cashier_binding'),
  '/mall/pay-success': () => import('@/app/modules/local_mall/bindings/pay_success_binding'),
};
