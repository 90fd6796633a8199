import type { Routes } from '@/app/core/navigation/navigator';

/** Charity, community activities and signing in there. */
export const charityPages: Routes = {
  '/community/activity/home': () =>
    import('@/app/modules/community_life/shell/bindings/community_shell_binding'),
  '/charity/home': () => import('@/app/modules/community_life/charity/bindings/charity_home_binding'),
  '/social/assist/home': () => import('@/app/modules/community_life/aid/bindings/aid_home_binding'),
  '/social/assist/search': () => import('@/app/modules/community_life/aid/bindings/aid_search_binding'),
  '/social/assist/detail': () => import('@/app/modules/community_life/aid/bindings/aid_project_binding'),
  '/social/assist/help': () => import('@/app/modules/community_life/aid/bindings/gift_binding'),
  '/social/assist/record': () => import('@/app/modules/community_life/aid/bindings/aid_records_binding'),
  '/social/assist/release': () => import('@/app/modules/community_life/aid/bindings/aid_release_binding'),
};
