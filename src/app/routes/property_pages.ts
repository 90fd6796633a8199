import type { Routes } from '@/app/core/navigation/navigator';

/** What the property manager offers: notices, activities, bills, repairs; doors. */
export const propertyPages: Routes = {
  '/square/community/home': () =>
    import('@/app/modules/square/community/home/bindings/community_home_binding'),
  '/square/community/info': () =>
    import('@/app/modules/square/community/info/bindings/community_info_binding'),
  '/square/community/property-payment/detail': () =>
    import('@/app/modules/square/community/property_payment/bindings/bill_payment_binding'),
};
