import type { Routes } from '@/app/core/navigation/navigator';

/** Videos, posts, search, user pages, publishing, listings. */
export const squarePages: Routes = {
  '/square/home': () => import('@/app/modules/square/home/bindings/square_home_binding'),
};
