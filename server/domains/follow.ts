/*
 * Reads and extends the set of follows that the community domain holds, as pairs of follower and
 * followed.
 */
import { Envelope, type MakeDomain, refuse } from '../domain.ts';
import { communityOf } from './community.ts';

/** Asks and tells whether one resident follows another. */
export const follow: MakeDomain = (world) => {
  const { follows } = communityOf(world);
  const isFollowing = (one: unknown, id: unknown) =>
    [...follows].some(([by, whom]) => by === one && String(whom.id) === id);
  return {
    calls: {
      'GET im/myFriend/isFollowing/:id': ({ resident, params }) => isFollowing(resident, params.id),
      'POST im/myFriend/follow/:id': ({ resident, params }) => {
        const whom = world.resident(params.id) ?? refuse('用户不存在');
        // Each pair is a new array, which a Set would not recognise as a duplicate, so the check
        // has to come before adding.
        if (!isFollowing(resident, params.id)) follows.add([resident, whom]);
        return new Envelope({ msg: '关注成功' });
      },
    },
  };
};
