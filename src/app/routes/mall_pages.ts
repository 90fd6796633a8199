import type { Routes } from '@/app/core/navigation/navigator';

/** Shops, home services and what belongs to buying there. */
export const mallPages: Routes = {};
