import type { Routes } from '@/app/core/navigation/navigator';

/** Charity, community activities and signing in there. */
export const charityPages: Routes = {};
