import type { Routes } from '@/app/core/navigation/navigator';

const product = () => import('@/app/modules/local_mall/groupbuy/bindings/group_product_binding');

/** Buying together. */
export const groupBuyingPages: Routes = {
  '/local-mall/groupbuy/index': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/group_shell_binding'),
  '/mall/store-group-buy': () => import('@/app/modules/local_mall/bindings/store_group_binding'),
  '/mall/community-group-buy': () => import('@/app/modules/local_mall/bindings/community_showcase_binding'),
  '/community/groupbuy/home': () => import('@/app/modules/local_mall/groupbuy/bindings/group_home_binding'),
  '/local-mall/groupbuy/category': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/group_category_binding'),
  '/local-mall/groupbuy/leader': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/group_leader_binding'),
  '/local-mall/groupbuy/pickup-map': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/pickup_map_binding'),
  '/local-mall/groupbuy/skill/list': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/flash_sales_binding'),
  '/local-mall/groupbuy/detail': product,
  '/local-mall/groupbuy/skill/detail': product,
  '/local-mall/groupbuy/confirm-order': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/group_confirm_binding'),
  '/local-mall/groupbuy/order': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/group_orders_binding'),
  '/local-mall/groupbuy/order/detail': () =>
    import('@/app/modules/local_mall/groupbuy/bindings/group_order_binding'),
};
