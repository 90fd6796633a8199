import type { Routes } from '@/app/core/navigation/navigator';

const activities = () => import('@/app/modules/community_life/activity/bindings/activity_list_binding');
const organisations = () =>
  import('@/app/modules/community_life/organisation/bindings/organisation_list_binding');

/** Charity, community activities and signing in there. */
export const charityPages: Routes = {
  '/community/activity/home': () =>
    import('@/app/modules/community_life/shell/bindings/community_shell_binding'),
  '/charity/home': () => import('@/app/modules/community_life/charity/bindings/charity_home_binding'),
  '/charity/search': () => import('@/app/modules/community_life/search/bindings/charity_search_binding'),
  '/charity/activity/list': activities,
  '/community/activity/my': activities,
  '/community/activity/follow': activities,
  '/community/activity/detail': () =>
    import('@/app/modules/community_life/activity/bindings/activity_page_binding'),
  '/charity/org/list': organisations,
  '/community/org/follow': organisations,
  '/charity/org/detail': () =>
    import('@/app/modules/community_life/organisation/bindings/organisation_binding'),
  '/signing-in': () => import('@/app/modules/community_life/sign_in/bindings/sign_code_binding'),
  '/signing-in/location': () => import('@/app/modules/community_life/sign_in/bindings/sign_place_binding'),
  '/square/community/communityActivityClickSignInButton': () =>
    import('@/app/modules/community_life/sign_in/bindings/sign_in_binding'),
  '/square/community/communityActivitySigningInStatus': () =>
    import('@/app/modules/community_life/sign_in/bindings/signed_in_binding'),
  '/square/community/signedOutSuccessfully': () =>
    import('@/app/modules/community_life/sign_in/bindings/signed_out_binding'),
  '/social/assist/home': () => import('@/app/modules/community_life/aid/bindings/aid_home_binding'),
  '/social/assist/search': () => import('@/app/modules/community_life/aid/bindings/aid_search_binding'),
  '/social/assist/detail': () => import('@/app/modules/community_life/aid/bindings/aid_project_binding'),
  '/social/assist/help': () => import('@/app/modules/community_life/aid/bindings/gift_binding'),
  '/social/assist/record': () => import('@/app/modules/community_life/aid/bindings/aid_records_binding'),
  '/social/assist/release': () => import('@/app/modules/community_life/aid/bindings/aid_release_binding'),
};
