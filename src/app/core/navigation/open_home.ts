import { nav } from './navigator';

/** Where a signed-in resident starts: the tabs, or first the talk that fills in the profile. */
export function openHome(profilePending: boolean) {
  const talk = '/pet-manager/voice-fill';
  if (profilePending && nav.has(talk)) nav.reset(talk, { workflow: 'profile' });
  else nav.reset('/main/tab');
}
