/*
 * Keeps a directed graph of who follows whom and derives friendship from it. The graph belongs to
 * the world and is reached through followsOf, while the open friend requests live in this domain's
 * closure. Agreeing to a request adds both directions and so makes two residents friends;
 * unfollowing removes one direction, which is enough to end the friendship. While the domain is
 * built, the eager residents send requests to the first four.
 */
import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { maskPhoneNumber } from '../../src/app/core/utils/phone_number.ts';
import { Envelope, type MakeDomain, refuse, requireFields, residentOf, timeText } from '../domain.ts';
import { eager } from '../seeds/messages.ts';
import { chance } from '../seeds/residents.ts';
import type { Resident, World } from '../world.ts';
import { person } from './account.ts';

/** Who follows whom. Residents who follow each other are friends. */
class Follows {
  /**
   * Maps a follower to the people they follow. Unfollowing can leave an empty set behind, which
   * means the same as having no entry, so the methods have to cope with both.
   */
  #followed = new Map<Resident, Set<Resident>>();

  /** Whom somebody follows. */
  by(one: Resident): Resident[] {
    // A copy, so callers can filter or keep it without touching the graph.
    return [...(this.#followed.get(one) ?? [])];
  }

  has(one: Resident, other: Resident): boolean {
    return this.#followed.get(one)?.has(other) ?? false;
  }

  followers(of: Resident): Resident[] {
    // Only the forward direction is stored, so this has to ask each resident who has ever followed
    // somebody.
    return [...this.#followed.keys()].filter((one) => this.has(one, of));
  }

  friends(of: Resident): Resident[] {
    return this.by(of).filter((other) => this.has(other, of));
  }

  add(one: Resident, other: Resident) {
    // Set.add returns the set itself, which lets one line cover the first follow and later ones.
    // Following twice changes nothing.
    this.#followed.set(one, (this.#followed.get(one) ?? new Set()).add(other));
  }

  delete(one: Resident, other: Resident) {
    this.#followed.get(one)?.delete(other);
  }
}

/**
 * Exists only while it is open, as handling a request removes it. That is why it has no state, and
 * why the list can answer a fixed status and no handling time.
 */
interface FriendRequest {
  id: Int64;
  from: Resident;
  to: Resident;
  time: number;
}

export const followsOf = (world: World): Follows =>
  world.part('follows', () => {
    const follows = new Follows();
    world.residents.forEach((one, i) => {
      // Each direction is decided separately: for i = 0 and j = 1, chance gets (4, 5), and the
      // other way round (3, 6). So one resident may follow another without being followed back.
      world.residents.forEach((other, j) => {
        // The first four are the ones whom developers sign in as: more people follow them.
        if (one !== other && chance(j + 3, i + 5) < (j < 4 ? 0.6 : 0.2)) follows.add(one, other);
      });
    });
    return follows;
  });

/** Following, friends, and the requests to become one. */
export const friends: MakeDomain = (world) => {
  const follows = followsOf(world);
  // Reassigned when a request is handled, so handlers must read the variable afresh and not hold
  // on to the array.
  let requests: FriendRequest[] = [];

  // Asking again while a request is open succeeds quietly without a second entry. A request in the
  // opposite direction counts as a different one.
  const ask = (from: Resident, to: Resident) => {
    if (to === from) refuse('不能添加自己为好友');
    if (follows.friends(from).includes(to)) refuse('你们已经是好友了');
    if (requests.some((known) => known.from === from && known.to === to)) return;
    requests.push({ id: world.newId(), from, to, time: Date.now() });
  };
  // For lists that may hold people who are not friends, so the number is masked. The friend list,
  // made of mutual follows, sends it in full.
  const withPhone = (one: Resident) => ({ ...contact(world, one), friendPhone: maskPhoneNumber(one.phone) });
  for (const phone of eager) {
    const one = world.byPhone(phone);
    // The condition repeats what ask would refuse, because a refusal at this point would interrupt
    // the building of the domain and not a call.
    for (const other of world.residents.slice(0, 4))
      if (one !== other && !follows.friends(one).includes(other)) ask(one, other);
  }

  return {
    calls: {
      'GET im/myFriend/followers': ({ resident }) => ({
        followers: follows.followers(resident).map(withPhone),
      }),
      'GET im/myFriend/following': ({ resident }) => follows.by(resident).map(withPhone),
      'GET im/myFriend/mutualList': ({ resident }) => follows.friends(resident).map(withPhone),
      'GET im/friend/list': ({ resident }) => {
        const rows = follows.friends(resident).map(({ id, nickName, avatar, phone }) => ({
          id,
          nickName,
          headImage: world.file(avatar),
          friendType: 0,
          friendPhone: phone,
        }));
        return new Envelope({ rows, total: rows.length });
      },

      'GET im/myFriend/isFollowing/:id': ({ resident, params }) =>
        follows.has(resident, residentOf(world, params.id)),
      'POST im/myFriend/follow/:id': ({ resident, params }) => {
        follows.add(resident, residentOf(world, params.id));
        return new Envelope({ msg: '关注成功' });
      },
      'DELETE im/myFriend/unfollow/:id': ({ resident, params }) => {
        follows.delete(resident, residentOf(world, params.id));
        return new Envelope({ msg: '已取消关注' });
      },
      'POST community/focus': ({ body, resident }) => {
        requireFields(body, { numbers: 'memberId memberFocus' });
        const whom = residentOf(world, body.memberFocus);
        if (whom === resident) refuse('不能关注自己');
        // The same call follows and unfollows.
        if (follows.has(resident, whom)) follows.delete(resident, whom);
        else follows.add(resident, whom);
      },

      'POST im/friend/add': ({ query, resident }) => ask(resident, residentOf(world, query.friendId)),
      'POST im/friendRequest/apply': ({ resident, query }) =>
        ask(resident, residentOf(world, query.toUserId)),
      'GET im/friendRequest/requests': ({ resident }) =>
        requests
          .filter(({ to }) => to === resident)
          .map(({ id, from, to, time }) => ({
            id,
            fromUserId: from.id,
            toUserId: to.id,
            status: 1,
            createdTime: timeText(time),
            handleTime: null,
            fromUserNickName: from.nickName,
            fromUserPhone: from.phone,
            fromUserAvatar: world.file(from.avatar),
          })),
      'GET im/friendRequest/requests/count': ({ resident }) =>
        requests.filter(({ to }) => to === resident).length,
      'POST im/friendRequest/handle': ({ resident, query }) => {
        // Matching the recipient as well as the id means that only the resident who was asked can
        // answer. The id is compared as text, as it arrives in the query.
        const request = requests.find(({ id, to }) => to === resident && String(id) === query.requestId);
        if (!request) return refuse('该申请已处理');
        // Removed before the answer is looked at, so declining closes the request too, and
        // handling it a second time is refused above.
        requests = requests.filter((other) => other !== request);
        if (query.agree !== 'true') return;
        // Friendship needs both directions. If one of them followed the other already, that add
        // has no effect.
        follows.add(request.from, request.to);
        follows.add(request.to, request.from);
      },

      'GET im/user/findByName': ({ resident, query }) =>
        world.residents
          .filter((one) => one !== resident && (one.nickName + one.phone).includes(query.name ?? ''))
          .map((one) => person(world, one)),
    },
  };
};

/** A resident as lists of people show them. */
export const contact = (world: World, { id, nickName, avatar }: Resident): Json => ({
  userId: id,
  nickName,
  avatar: world.file(avatar),
});
