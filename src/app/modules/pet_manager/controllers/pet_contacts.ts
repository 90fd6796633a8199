import { makeAutoObservable, observable } from 'mobx';
import { ensureDone } from '@/app/core/utils/ensure_done';
import { noticeText, SignedOut } from '@/app/core/utils/failure';
import { type Int64, parseInt64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { msgSnackbar } from '@/app/core/widgets/msg_snackbar';
import { toast } from '@/app/core/widgets/toast';
import { unfollowMyFriend } from '@/app/data/providers/follow';
import { reactions } from '@/app/data/services/reactions';
import type { PetContactItem } from '../data/pet_chat_models';
import { PetManagerApi } from '../data/pet_manager_api';

/** The resident's friends, followers, followed people and friend requests. */
export class PetContacts {
  readonly friends = new Loaded(() => this.fetchFriends());
  readonly followers = new Loaded(PetManagerApi.fetchFollowers);
  readonly following = new Loaded(() => reactions.fetchAfterFollows(PetManagerApi.fetchFollowing));
  readonly requests = new Loaded(PetManagerApi.getFriendRequestList);
  friendRequestCount = 0;
  /** Whether the contacts page lists only friends, or everybody whom the resident follows. */
  isFriendsOnly = false;
  /** Ids of the requests accepted since the sign-in or the start of the app. `requests` may still contain them. */
  readonly accepted = observable.set<Int64>();
  /** Ids of the people who were sent a friend request since the sign-in or the start of the app. */
  readonly requestedIds = observable.set<string>();
  readonly #busy = new Set<string>();

  constructor() {
    const own = { friends: false, followers: false, following: false, requests: false } as const;
    makeAutoObservable(this, { ...own }, { autoBind: true });
  }

  private async fetchFriends() {
    const friends = await reactions.fetchAfterFollows(PetManagerApi.fetchFriends);
    // They have accepted. If the friendship ends, the resident can ask them again.
    for (const { id } of friends) this.requestedIds.delete(id);
    return friends;
  }

  async loadContacts() {
    const lists = [this.friends, this.followers, this.following];
    await Promise.all([...lists.map((list) => list.refresh()), this.getFriendRequestCount()]);
  }

  show(friendsOnly: boolean) {
    this.isFriendsOnly = friendsOnly;
    this.loadContacts();
  }

  async getFriendRequestList() {
    await Promise.all([this.requests.refresh(), this.getFriendRequestCount()]);
  }

  async getFriendRequestCount() {
    const count = await PetManagerApi.getFriendRequestCount().catch(() => undefined);
    if (count !== undefined) this.friendRequestCount = count;
  }

  isFriend(id: string): boolean {
    return this.friends.value?.some((friend) => friend.id === id) ?? false;
  }

  /** Accepts a friend request. */
  retrievePendingFriendRequests(requestId: Int64) {
    return this.runExclusive(`request ${requestId}`, '操作失败，请稍后重试', async () => {
      await ensureDone(
        () => PetManagerApi.acceptFriendRequest(requestId),
        async () => {
          const requests = await PetManagerApi.getFriendRequestList();
          return !requests.some(({ id, handleTime }) => id === requestId && !handleTime);
        },
      );
      this.accepted.add(requestId);
      this.loadContacts();
    });
  }

  /** Sends a friend request. Resolves to whether it was sent. */
  requestFriend(id: string) {
    return this.runExclusive(`ask ${id}`, '好友申请发送失败，请稍后重试', async () => {
      await PetManagerApi.applyFriend(id);
      this.requestedIds.add(id);
      toast('好友申请已发送');
    });
  }

  async unfollowContact({ id, chatId }: PetContactItem): Promise<boolean> {
    const userId = parseInt64(id.trim() || chatId) ?? 0;
    if (userId > 0)
      return this.runExclusive(`unfollow ${userId}`, '删除好友失败，请稍后重试', async () => {
        const reply = await reactions.changeFollowing(userId, false, () => unfollowMyFriend(userId));
        await this.loadContacts();
        msgSnackbar(reply?.msg || '好友已删除');
      });
    msgSnackbar('用户信息异常');
    return false;
  }

  /** Runs `run`, unless a call with the same `key` is still running. Resolves to whether it succeeded. */
  private async runExclusive(key: string, failText: string, run: () => Promise<void>): Promise<boolean> {
    if (this.#busy.has(key)) return false;
    this.#busy.add(key);
    try {
      await run();
      return true;
    } catch (error) {
      if (!(error instanceof SignedOut)) msgSnackbar(noticeText(error) || failText);
      return false;
    } finally {
      this.#busy.delete(key);
    }
  }
}
