import type { Routes } from '@/app/core/navigation/navigator';

/** What the property manager offers: notices, activities, bills, repairs; doors. */
export const propertyPages: Routes = {
  '/square/community/home': () =>
    import('@/app/modules/square/community/home/bindings/community_home_binding'),
  '/square/community/info': () =>
    import('@/app/modules/square/community/info/bindings/community_info_binding'),
  '/square/community/property-payment/detail': () =>
    import('@/app/modules/square/community/property_payment/bindings/bill_payment_binding'),
  '/square/community/act': () => import('@/app/modules/square/community/act/bindings/activity_binding'),
  '/square/community/act-signup': () =>
    import('@/app/modules/square/community/act_signup/bindings/sign_up_binding'),
  '/square/community/maintenance-request/report': () =>
    import('@/app/modules/square/community/cases/bindings/repair_report_binding'),
  '/square/community/maintenance-request/detail': () =>
    import('@/app/modules/square/community/cases/bindings/repair_detail_binding'),
  '/square/community/maintenance-request/feedback': () =>
    import('@/app/modules/square/community/cases/bindings/repair_feedback_binding'),
  '/square/community/property-complaint/report': () =>
    import('@/app/modules/square/community/cases/bindings/complaint_report_binding'),
  '/square/community/property-complaint/detail': () =>
    import('@/app/modules/square/community/cases/bindings/complaint_detail_binding'),
  '/square/community/property-complaint/feedback': () =>
    import('@/app/modules/square/community/cases/bindings/complaint_feedback_binding'),
  '/door-access': () => import('@/app/modules/door_access/bindings/door_access_binding'),
};
