import type { Routes } from '@/app/core/navigation/navigator';
import { pageFrom } from './page_from';

const payPassword = () => import('@/app/modules/settings/bindings/settings_pay_password_binding');
const changePhone = () => import('@/app/modules/settings/bindings/settings_change_phone_binding');

const profileText = () => import('@/app/modules/profile/bindings/profile_text_binding');

/** Settings, profile, security, followers, watch history. */
export const accountPages = {
  '/mine': () => import('@/app/modules/main_tab/bindings/mine_binding'),
  '/mine/qr-code': () => import('@/app/modules/qr_card/mine_qr_code_view'),
  '/mine/social-list': () => import('@/app/modules/social_list/bindings/mine_social_list_binding'),
  '/watch/history': () => import('@/app/modules/watch_history/bindings/watch_history_binding'),
  '/watch/history/search': () => import('@/app/modules/watch_history/bindings/watch_history_search_binding'),
  '/settings/center': () => import('@/app/modules/settings/bindings/settings_center_binding'),
  '/settings/edit-profile': () => import('@/app/modules/profile/bindings/settings_profile_binding'),
  '/settings/edit-profile/name': profileText,
  '/settings/edit-profile/bio': profileText,
  '/settings/edit-profile/location': () =>
    import('@/app/modules/profile/bindings/settings_profile_location_binding'),
  '/settings/edit-profile/region': () =>
    import('@/app/modules/profile/bindings/settings_profile_region_binding'),
  '/settings/appeal': () => import('@/app/modules/settings/bindings/settings_appeal_binding'),
  '/settings/security': () => import('@/app/modules/settings/bindings/settings_security_binding'),
  '/settings/pay-password': payPassword,
  '/settings/pay-password/modify': payPassword,
  '/settings/pay-password/forget': payPassword,
  '/settings/change-phone': changePhone,
  '/settings/change-phone/verify': pageFrom(changePhone, 'verify'),
} satisfies Routes;
