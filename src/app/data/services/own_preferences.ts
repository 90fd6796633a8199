import { preferences } from '@/platform/preferences';
import { TokenService } from './token_service';

const ownKey = (key: string) => `${key}_${TokenService.userId}`;

/** Small values that belong to the signed-in resident: whoever signs in next on this phone has their own. */
export const ownPreferences = {
  get: (key: string) => preferences.get(ownKey(key)),
  set: (key: string, value: string) => preferences.set(ownKey(key), value),
  remove: (key: string) => preferences.remove(ownKey(key)),
};
