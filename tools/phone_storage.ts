import type { World } from '../server/world.ts';

/** What the app stores once a resident has agreed to the use of their location and seen the guides of its tabs. */
export const firstSteps = {
  location_purpose_consent_v2: 'true',
  pet_manager_home_guide_completed_v1: 'true',
  health_home_guide_completed_v1: 'true',
  square_home_guide_completed_v1: 'true',
};

/** Signs a resident in. Returns what the app would have stored on their phone. */
export function signInOnPhone(world: World, phone: string): Record<string, string> {
  const resident = world.byPhone(phone);
  const { id, nickName } = resident;
  return {
    main_agreement: 'true',
    auth_token: world.signIn(resident),
    auth_user_info: `{"ownerId":${id},"nickName":"${nickName}","avatar":"","phone":"${phone}"}`,
    [`diderar_prefs_profile_pending_${id}`]: 'false',
  };
}
