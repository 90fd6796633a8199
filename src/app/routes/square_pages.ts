import type { Routes } from '@/app/core/navigation/navigator';

/** Videos, posts, search, user pages, publishing, listings. */
export const squarePages: Routes = {};
