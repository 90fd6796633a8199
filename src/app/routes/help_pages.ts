import type { Routes } from '@/app/core/navigation/navigator';

/** Neighbours who help each other. */
export const helpPages: Routes = {};
