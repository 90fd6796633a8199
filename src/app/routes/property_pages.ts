import type { Routes } from '@/app/core/navigation/navigator';

/** What the property manager offers: notices, activities, bills, repairs; doors. */
export const propertyPages: Routes = {};
