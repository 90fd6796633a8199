import type { Routes } from '@/app/core/navigation/navigator';

/** Settings, profile, security, followers, watch history. */
export const accountPages: Routes = {
  '/mine': () => import('@/app/modules/main_tab/bindings/mine_binding'),
};
