import type { Routes } from '@/app/core/navigation/navigator';

/** Archives, metrics, devices, measurements, medicines, reports. */
export const healthPages: Routes = {
  '/health/home': () => import('@/app/modules/health/home/bindings/health_home_binding'),
  '/health/archive': () => import('@/app/modules/health/home/bindings/health_archive_binding'),
  '/health/add-member': () => import('@/app/modules/health/home/bindings/health_add_member_binding'),
};
