import type { Routes } from '@/app/core/navigation/navigator';

/** Orders, payment, wallet and prize draw. */
export const orderPages: Routes = {};
