import type { Routes } from '@/app/core/navigation/navigator';
import { pageFrom } from './page_from';

const demos = () => import('@/app/modules/local_mall/bindings/demo_bindings');

/** Shops, home services and what belongs to buying there. */
export const mallPages = {
  '/address/info': () => import('@/app/modules/address/bindings/address_info_binding'),
  '/mall': () => import('@/app/modules/local_mall/bindings/local_mall_binding'),
  '/mall/search': () => import('@/app/modules/local_mall/bindings/mall_search_binding'),
  '/mall/category': () => import('@/app/modules/local_mall/bindings/mall_category_binding'),
  '/mall/common-first-type': () => import('@/app/modules/local_mall/bindings/common_first_type_binding'),
  '/mall/common-second-type': () => import('@/app/modules/local_mall/bindings/common_second_type_binding'),
  '/mall/home-service': () => import('@/app/modules/local_mall/bindings/home_service_binding'),
  '/mall/service-list': () => import('@/app/modules/local_mall/bindings/service_list_binding'),
  '/mall/service-detail': () => import('@/app/modules/local_mall/bindings/service_detail_binding'),
  '/mall/store-detail': () => import('@/app/modules/local_mall/bindings/store_detail_binding'),
  '/mall/group-detail': () => import('@/app/modules/local_mall/bindings/mall_group_detail_binding'),
  '/mall/shop-detail': () => import('@/app/modules/local_mall/bindings/mall_shop_detail_binding'),
  '/mall/shop-comments': () => import('@/app/modules/local_mall/bindings/mall_shop_comment_list_binding'),
  '/mall/store-qualification': () => import('@/app/modules/local_mall/bindings/store_qualification_binding'),
  '/mall/discount-buy': () => import('@/app/modules/local_mall/bindings/mall_discount_buy_binding'),
  '/mall/discount-explain': () => import('@/app/modules/local_mall/bindings/mall_discount_explain_binding'),
  '/mall/confirm-order': () => import('@/app/modules/local_mall/bindings/mall_confirm_order_binding'),
  '/mall/address-select': () => import('@/app/modules/local_mall/bindings/mall_address_select_binding'),
  '/mall/coupon-select': () => import('@/app/modules/local_mall/bindings/mall_coupon_select_binding'),
  '/mall/pay': () => import('@/app/modules/local_mall/bindings/mall_pay_binding'),
  '/mall/pay-success': () => import('@/app/modules/local_mall/bindings/mall_pay_success_binding'),
  '/mall/my-order': pageFrom(demos, 'myOrder'),
  '/mall/order-detail': pageFrom(demos, 'orderDetail'),
  '/mall/refund': pageFrom(demos, 'refund'),
  '/mall/comment': pageFrom(demos, 'comment'),
  '/mall/picker-select': pageFrom(demos, 'pickerSelect'),
  '/mall/pickup-point': pageFrom(demos, 'pickupPoint'),
  '/mall/profile': pageFrom(demos, 'profile'),
  '/mall/recent-group': pageFrom(demos, 'recentGroup'),
  '/mall/messages': pageFrom(demos, 'messages'),
  '/mall/order-manage': pageFrom(demos, 'orderManage'),
} satisfies Routes;
