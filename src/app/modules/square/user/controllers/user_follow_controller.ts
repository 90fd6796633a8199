import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { openChat } from '@/app/core/navigation/open_chat';
import { openPost } from '@/app/core/navigation/open_post';
import { SignedOut } from '@/app/core/utils/failure';
import { type Int64, parseInt64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { PagedList } from '@/app/core/utils/paged_list';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { toastMissing } from '@/app/core/utils/toast_missing';
import { toast } from '@/app/core/widgets/toast';
import { profileFallbacks } from '@/app/data/models/community_stats_model';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { followMyFriend, unfollowMyFriend } from '@/app/data/providers/follow';
import { getImgtList, getMyFollowFavorites } from '@/app/data/providers/imgt';
import { getCommunityStats } from '@/app/data/providers/mine';
import { reactions } from '@/app/data/services/reactions';
import { TokenService } from '@/app/data/services/token_service';
import { squareTracker } from '../../behavior/square_behavior_tracker';

const describe = () => '视频列表加载失败';

/** Another resident's page. */
export class UserFollowController implements Controller {
  readonly id: Int64;
  tab = 0;
  readonly card = new Loaded(() => {
    this.refreshFollowStatus();
    return getCommunityStats({ userId: this.id });
  });
  /** Their posts, and the favourites of the signed-in resident, whoever's page it is. */
  readonly lists = [
    new PagedList((page, size) => getImgtList(page, size, { userId: this.id }), {
      size: 15,
      idOf: ({ id }) => id,
      describe,
    }),
    new PagedList((page) => getMyFollowFavorites(page, TokenService.userId), { size: 15, describe }),
  ];

  constructor(private readonly entry: Entry<'/user/follow'>) {
    this.id = parseInt64(String(entry.args ?? '')) ?? 0;
    makeAutoObservable(this, { lists: false, toggleFollow: false }, { autoBind: true });
  }

  onInit() {
    if (this.id > 0 && TokenService.isSignedIn) {
      this.openCard();
      return;
    }
    toast(this.id > 0 ? '请先登录' : '请选择用户');
    this.entry.close();
  }

  private async openCard() {
    await this.card.open();
    if (this.card.error) toast(this.card.error);
  }

  get isOwn() {
    return this.id === TokenService.userId;
  }

  get displayName() {
    return maskPhoneNumber(this.card.value?.nickName ?? '') || profileFallbacks.name;
  }

  get displayUserId() {
    const { userId = 0 } = this.card.value ?? {};
    return userId > 0 ? String(userId) : profileFallbacks.id;
  }

  get displayBio() {
    return this.card.value?.remark || profileFallbacks.bio;
  }

  get isFollowing() {
    return reactions.isFollowing(this.id);
  }

  private async refreshFollowStatus() {
    // If this fails, the button offers to follow them. Following them a second time changes nothing.
    if (!this.isOwn) await reactions.askFollowing(this.id).catch(() => undefined);
  }

  async refreshData() {
    await Promise.all([this.card.refresh(), this.lists[this.tab]?.refresh()]);
  }

  changeTab(tab: number) {
    if (tab === this.tab) return;
    this.tab = tab;
    // The resident may have added a post to their favourites since.
    this.lists[tab]?.renew();
    squareTracker.trackAction('click', '切换用户内容', { id: this.id, name: tab === 1 ? '收藏' : '作品' });
  }

  async open(post: ImgtItemModel) {
    const { isFollowing } = this;
    await openPost(post);
    // The post has a button to follow them, too.
    if (this.isFollowing !== isFollowing) this.card.refresh();
    // The resident may have taken it out of their favourites there.
    if (this.tab === 1 && !post.reaction.isFavorite) this.lists[1]?.renew();
  }

  readonly toggleFollow = once(async () => {
    if (this.isOwn) return toast('不能关注自己');
    const isFollowing = !this.isFollowing;
    const send = isFollowing ? followMyFriend : unfollowMyFriend;
    try {
      const reply = await reactions.changeFollowing(this.id, isFollowing, () => send(this.id));
      toast(reply?.msg || (isFollowing ? '已关注' : '已取消关注'));
      this.card.refresh();
    } catch (error) {
      if (!(error instanceof SignedOut)) toast('操作失败，请稍后重试');
    }
  });

  openPrivateChat() {
    const { value } = this.card;
    if (!value) return toastMissing(this.card, '用户信息');
    return openChat({ userId: value.userId, nickName: this.displayName, avatar: value.avatar });
  }
}
