import { Envelope, type MakeDomain } from '../domain.ts';
import { communityOf } from './community.ts';

/** Residents who follow each other are friends. */
export const friends: MakeDomain = (world) => {
  const { follows } = communityOf(world);
  return {
    calls: {
      'GET im/friend/list': ({ resident }) => {
        const pairs = [...follows];
        const followers = new Set(pairs.filter(([, whom]) => whom === resident).map(([by]) => by));
        const rows = pairs
          .filter(([by, whom]) => by === resident && followers.has(whom))
          .map(([, { id, nickName, avatar, phone }]) => ({
            id,
            nickName,
            headImage: world.file(avatar),
            friendType: 0,
            friendPhone: phone,
          }));
        return new Envelope({ rows, total: rows.length });
      },
    },
  };
};
