import { observable } from 'mobx';
import { TokenService } from '@/app/data/services/token_service';
import { preferences } from '@/platform/preferences';

/** Raised with every change: preferences can't be watched. */
const changes = observable.box(0);
const key = (groupId: string) => `im_muted_group_${TokenService.userId}_${groupId}`;

/** The groups that the resident has muted. Stored on this phone, separately for each resident. */
export const mutedGroups = {
  has: (groupId: string) => changes.get() >= 0 && preferences.get(key(groupId)) === 'true',
  set(groupId: string, isMuted: boolean) {
    if (isMuted) preferences.set(key(groupId), 'true');
    else preferences.remove(key(groupId));
    changes.set(changes.get() + 1);
  },
};
