import { byId, Envelope, type MakeDomain, refuse, timeText } from '../domain.ts';
import { billsOf } from '../shared/bills.ts';

/** Their codes read "qztkm_" and the id. */
const doors: { id: bigint; name: string; home?: string; isOffline?: true }[] = [
  { id: 1948327650219480001n, name: '南门人行闸机' },
  { id: 1948327650219480002n, name: '3栋2单元大门', home: '3栋2单元' },
  { id: 1948327650219480003n, name: '2栋1单元大门', home: '2栋1单元' },
  { id: 1948327650219480004n, name: '地下车库步行门', isOffline: true },
];

/** Opens doors for whoever may pass: the gates for everybody, the houses for those who live there. */
export const doorAccess: MakeDomain = (world) => ({
  calls: {
    'POST property/access/user/open': ({ body, resident }) => {
      const door = byId(doors, body.deviceId);
      if (!door) return refuse('门禁设备不存在');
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
