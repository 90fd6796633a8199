import type { Routes } from '@/app/core/navigation/navigator';

/** What the resident published and sold. */
export const salePages: Routes = {
  '/mine/publish': () => import('@/app/modules/main_tab/sales/bindings/my_publish_binding'),
  '/mine/publish/job-price': () => import('@/app/modules/main_tab/sales/bindings/price_binding'),
  '/mine/sold-orders': () => import('@/app/modules/main_tab/sales/bindings/sold_orders_binding'),
  '/mine/sold-orders/shipped': () => import('@/app/modules/main_tab/sales/bindings/shipped_binding'),
  '/mine/sold-orders/refund-detail': () =>
    import('@/app/modules/main_tab/sales/bindings/sold_refund_binding'),
  '/mine/sold-orders/employment-detail': () =>
    import('@/app/modules/main_tab/sales/bindings/gig_order_binding'),
};
