import type { Routes } from '@/app/core/navigation/navigator';

/** What the resident published and sold. */
export const salePages: Routes = {};
