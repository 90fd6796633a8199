import type { Routes } from '@/app/core/navigation/navigator';

/** What the resident published and sold. */
export const salePages: Routes = {
  '/mine/publish': () => import('@/app/modules/main_tab/sales/bindings/my_publish_binding'),
  '/mine/publish/job-price': () => import('@/app/modules/main_tab/sales/bindings/price_binding'),
};
