import { nav } from './navigator';

/** Opens a signed-in resident's first page: the tabs, or the talk that fills in the profile if that is pending. */
export function openHome(profilePending: boolean) {
  const talk = '/pet-manager/voice-fill';
  if (profilePending && nav.has(talk)) nav.reset(talk, { workflow: 'profile' });
  else nav.reset('/main/tab');
}
