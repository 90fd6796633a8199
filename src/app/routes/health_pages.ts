import type { Routes } from '@/app/core/navigation/navigator';

/** Archives, metrics, devices, measurements, medicines, reports. */
export const healthPages: Routes = {};
