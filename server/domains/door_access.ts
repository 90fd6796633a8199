/*
 * Answers the call to open a door, named by its device id. The checks run in a fixed order: the
 * door must exist, the resident must be allowed through, and the device must be online, so
 * somebody without access is refused before hearing that it is offline.
 */
import { byId, Envelope, type MakeDomain, refuse, timeText } from '../domain.ts';
import { doors } from '../seeds/doors.ts';
import { billsOf } from '../shared/bills.ts';

/** Opens doors for whoever may pass: the gates for everybody, the houses for those who live there. */
export const doorAccess: MakeDomain = (world) => ({
  calls: {
    'POST property/access/user/open': ({ body, resident }) => {
      const door = byId(doors, body.deviceId);
      if (!door) return refuse('门禁设备不存在');
      // A resident's homes are derived from the bills they own, and door.home has to be written
      // like the first two parts of a home joined together.
      const homes = billsOf(world).flatMap(({ owner, home }) =>
        owner === resident ? [home[0] + home[1]] : [],
      );
      if (door.home && !homes.includes(door.home)) return refuse('无权限开启该门禁');
      if (door.isOffline) return new Envelope({ data: { success: false }, msg: '设备离线，请联系物业' });
      return {
        communityName: '澄屿花园',
        deviceName: door.name,
        openTime: timeText(Date.now()),
        data: { result: 'SUCCESS', resultCode: 0 },
      };
    },
  },
});
