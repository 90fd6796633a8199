import type { Routes } from '@/app/core/navigation/navigator';

/** What the resident published and sold. */
export const salePages = {
  '/mine/publish': () => import('@/app/modules/main_tab/bindings/my_publish_binding'),
  '/mine/publish/job-price': () => import('@/app/modules/main_tab/bindings/my_publish_job_price_binding'),
  '/mine/sold-orders': () => import('@/app/modules/main_tab/bindings/sold_orders_binding'),
  '/mine/sold-orders/shipped': () => import('@/app/modules/main_tab/bindings/sold_order_shipped_binding'),
  '/mine/sold-orders/refund-detail': () =>
    import('@/app/modules/main_tab/bindings/sold_order_refund_detail_binding'),
  '/mine/sold-orders/employment-detail': () =>
    import('@/app/modules/main_tab/bindings/employment_order_detail_binding'),
} satisfies Routes;
