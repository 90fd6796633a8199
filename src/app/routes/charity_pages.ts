import type { Routes } from '@/app/core/navigation/navigator';

const activities = () => import('@/app/modules/community_life/activity/bindings/community_activity_binding');
const organisations = () => import('@/app/modules/community_life/org/bindings/charity_org_list_binding');

/** Charity, community activities and signing in there. */
export const charityPages = {
  '/community/activity/home': () =>
    import('@/app/modules/community_life/shell/bindings/community_activity_home_binding'),
  '/charity/home': () => import('@/app/modules/community_life/charity/bindings/charity_home_binding'),
  '/charity/search': () => import('@/app/modules/community_life/search/bindings/charity_search_binding'),
  '/charity/activity/list': activities,
  '/community/activity/my': activities,
  '/community/activity/follow': activities,
  '/community/activity/detail': () =>
    import('@/app/modules/community_life/activity/bindings/community_activity_detail_binding'),
  '/charity/org/list': organisations,
  '/community/org/follow': organisations,
  '/charity/org/detail': () => import('@/app/modules/community_life/org/bindings/charity_org_detail_binding'),
  '/signing-in': () => import('@/app/modules/community_life/sign_in/bindings/signing_in_binding'),
  '/signing-in/location': () =>
    import('@/app/modules/community_life/sign_in/bindings/signing_in_location_binding'),
  '/square/community/communityActivityClickSignInButton': () =>
    import('@/app/modules/community_life/sign_in/bindings/community_activity_click_signin_button_binding'),
  '/square/community/communityActivitySigningInStatus': () =>
    import('@/app/modules/community_life/sign_in/bindings/community_activity_signing_in_status_binding'),
  '/square/community/signedOutSuccessfully': () =>
    import('@/app/modules/community_life/sign_in/bindings/signed_out_successfully_binding'),
  '/social/assist/home': () =>
    import('@/app/modules/community_life/social_assist/bindings/social_assist_home_binding'),
  '/social/assist/search': () =>
    import('@/app/modules/community_life/social_assist/bindings/social_assist_search_binding'),
  '/social/assist/detail': () =>
    import('@/app/modules/community_life/social_assist/bindings/social_assist_detail_binding'),
  '/social/assist/help': () =>
    import('@/app/modules/community_life/social_assist/bindings/social_assist_help_binding'),
  '/social/assist/record': () =>
    import('@/app/modules/community_life/social_assist/bindings/social_assist_record_binding'),
  '/social/assist/release': () =>
    import('@/app/modules/community_life/social_assist/bindings/social_assist_release_binding'),
} satisfies Routes;
