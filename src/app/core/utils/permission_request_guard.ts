import { clock } from '@/platform/clock';
import { type PermissionName, permissions } from '@/platform/permissions';
import { preferences } from '@/platform/preferences';

const day = 24 * 60 * 60_000;

const requestKey = (key: string) => `permission_guard.request.${key}`;
const dialogKey = (key: string) => `permission_guard.dialog.${key}`;

/** Whether the stored time is less than a day ago. A future time counts too: the phone's clock was set back. */
function isCoolingDown(name: string) {
  const mark = Number(preferences.get(name));
  return mark > 0 && clock.now() - mark < day;
}

const storeTime = (name: string) => preferences.set(name, String(clock.now()));

/** After a refusal, the resident isn't asked again for a day, neither by the phone nor by a dialog of the app. */
export const PermissionRequestGuard = {
  canRequest: (key: string) => !isCoolingDown(requestKey(key)),
  markRequestDenied: (key: string) => storeTime(requestKey(key)),
  canShowDialog: (key: string) => !isCoolingDown(dialogKey(key)),
  markDialogShown: (key: string) => storeTime(dialogKey(key)),

  async clear(key: string) {
    await preferences.remove(requestKey(key));
    await preferences.remove(dialogKey(key));
  },

  /** Resolves to whether the app has the permission. Asks for it, unless it was refused within the last day. */
  async request(name: PermissionName, { respectCooldown = true } = {}): Promise<boolean> {
    let answer = await permissions.check(name);
    if (answer !== 'granted') {
      if (respectCooldown && !PermissionRequestGuard.canRequest(name)) return false;
      answer = await permissions.request(name);
    }
    if (answer === 'granted') await PermissionRequestGuard.clear(name);
    if (answer === 'denied') await PermissionRequestGuard.markRequestDenied(name);
    return answer === 'granted';
  },
};
