import type { Routes } from '@/app/core/navigation/navigator';

const ownHelp = () => import('@/app/modules/community_life/help/bindings/help_manage_detail_binding');
const ownApplication = () => import('@/app/modules/community_life/help/bindings/help_manage_apply_binding');

/** Neighbours who help each other. */
export const helpPages = {
  '/welfare/arount/assist/home': () =>
    import('@/app/modules/community_life/help/bindings/around_help_home_binding'),
  '/welfare/arount/assist/release': () =>
    import('@/app/modules/community_life/help/bindings/around_help_release_binding'),
  '/periphery/circum/detal': () =>
    import('@/app/modules/community_life/help/bindings/around_help_detail_binding'),
  '/periphery/circum/apply': () =>
    import('@/app/modules/community_life/help/bindings/around_help_apply_binding'),
  '/periphery/circum/applicants': () =>
    import('@/app/modules/community_life/help/bindings/around_help_applicants_binding'),
  '/periphery/circum/responses': () =>
    import('@/app/modules/community_life/help/bindings/around_help_response_list_binding'),
  '/periphery/map/location': () =>
    import('@/app/modules/community_life/help/bindings/around_help_location_binding'),
  '/periphery/map/picker': () =>
    import('@/app/modules/community_life/help/bindings/around_help_location_picker_binding'),
  '/help/applicant/profile': () =>
    import('@/app/modules/community_life/help/bindings/help_applicant_profile_binding'),
  '/help/manage': () => import('@/app/modules/community_life/help/bindings/help_manage_binding'),
  '/help/manage/pay': () => import('@/app/modules/community_life/help/bindings/help_manage_pay_binding'),
  '/help/manage/publish-detail': ownHelp,
  '/help/manage/volunteer-detail': ownHelp,
  '/help/manage/complete': ownHelp,
  '/help/manage/volunteer-complete': ownHelp,
  '/help/manage/close': ownHelp,
  '/help/manage/apply-detail': ownApplication,
  '/help/manage/apply-complete': ownApplication,
} satisfies Routes;
