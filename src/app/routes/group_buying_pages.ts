import type { Routes } from '@/app/core/navigation/navigator';

/** Buying together. */
export const groupBuyingPages: Routes = {};
