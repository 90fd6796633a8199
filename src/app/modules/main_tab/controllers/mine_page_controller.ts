import { makeAutoObservable, observableRef } from 'mobx';
import type { Controller } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { openPost } from '@/app/core/navigation/open_post';
import { services } from '@/app/core/services';
import { noticeText } from '@/app/core/utils/failure';
import type { Int64 } from '@/app/core/utils/json_value';
import { copyText } from '@/app/core/utils/outside_apps';
import { PagedList } from '@/app/core/utils/paged_list';
import { toast } from '@/app/core/widgets/toast';
import { CommunityStatsModel } from '@/app/data/models/community_stats_model';
import type { MyVideoItemModel } from '@/app/data/models/my_video_item_model';
import {
  getCommunityStats,
  getMyVideosFavorites,
  getMyVideosLiked,
  getMyVideosPublished,
  getMyVideosRecommendation,
  minePageSize,
} from '@/app/data/providers/mine';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { printDebug } from '@/app/data/services/logger_service';
import { TokenService } from '@/app/data/services/token_service';
import { MerchantWebSession } from '../merchant_web_session';

export type MineWorkItem = Pick<MyVideoItemModel, 'id' | 'type' | 'title' | 'coverUrl'>;

const categories = [
  {
    label: '作品',
    fetch: (userId: Int64, page: number) => getMyVideosPublished(userId, page, { dataType: 0 }),
  },
  {
    label: '日常',
    fetch: (userId: Int64, page: number) => getMyVideosPublished(userId, page, { dataType: 3 }),
  },
  { label: '推荐', fetch: getMyVideosRecommendation },
  { label: '收藏', fetch: getMyVideosFavorites },
  { label: '喜欢', fetch: getMyVideosLiked },
];

const hiddenId = '*******';

/** The signed-in resident's own page: who they are, their works, and the ways from here. */
export class MinePageController implements Controller {
  readonly categories = categories.map(({ label }) => label);
  selectedCategory = 0;
  communityStats?: CommunityStatsModel = undefined;
  isRefreshing = false;
  isBioExpanded = false;
  isBioOverflow = false;
  /** There is no card, and none on its way. */
  isCardMissing = true;
  /** Why, where that is known. */
  cardFailure = '';
  /** None could be had yet: what it counts isn't 0. */
  hasMissedCard = false;

  /** One list a category. All belong to one resident; a new set also leaves behind what is still under way. */
  private lists: PagedList<MineWorkItem>[] = [];
  private worksOwnerId: Int64 = 0;
  #cardRequest = 0;
  private previousWorks: MineWorkItem[] = [];

  constructor() {
    makeAutoObservable<this, 'lists' | 'previousWorks'>(
      this,
      {
        communityStats: observableRef,
        lists: observableRef,
        previousWorks: observableRef,
        categories: false,
      },
      { autoBind: true },
    );
  }

  /** Long before anybody opens the tab: what fails stands there, and is said nowhere else. */
  onInit() {
    this.loadCommunityStats();
    this.loadWorks({ showToastOnError: false });
  }

  async loadCommunityStats() {
    const request = ++this.#cardRequest;
    this.isCardMissing = false;
    try {
      const card = await getCommunityStats();
      // An older answer doesn't know of a change since.
      if (request === this.#cardRequest) this.keepCard(card);
    } catch (error) {
      this.isCardMissing = this.hasMissedCard = !this.communityStats;
      this.cardFailure = noticeText(error);
    }
  }

  /** The server has taken a change of the profile. What follows from it, like the age, comes with the new card. */
  changeCard(change: Partial<CommunityStatsModel>) {
    if (this.communityStats) this.keepCard(CommunityStatsModel.with(this.communityStats, change));
    this.loadCommunityStats();
  }

  private keepCard(card: CommunityStatsModel) {
    this.hasMissedCard = false;
    this.communityStats = card;
    // Chats and the QR card read the name and the picture there.
    const { userId, nickName, avatar } = card;
    if (userId === TokenService.userId && nickName)
      services.maybe(TokenService)?.changeUserInfo({ nickName, avatar });
  }

  /** One that could not be fetched gets another chance. */
  fetchMissingCard() {
    if (this.isCardMissing) this.loadCommunityStats();
  }

  /** The tab came into view: likes and followers may have come since. */
  shown() {
    if (this.communityStats) this.loadCommunityStats();
    else this.fetchMissingCard();
    this.renewWorks();
  }

  /** The resident may have liked or kept something on another tab. */
  private renewWorks() {
    const { list } = this;
    this.lists = this.newLists().map((fresh, i) => (i === this.selectedCategory && list) || fresh);
    if (list?.isLoaded) list.renew();
  }

  // The works

  private get list(): PagedList<MineWorkItem> | undefined {
    return this.lists[this.selectedCategory];
  }

  /** Until a newly chosen category has answered, the tiles of the previous one stay. */
  get works(): MineWorkItem[] {
    const { list } = this;
    return list && (list.isLoaded || list.error) ? list.items : this.previousWorks;
  }

  /** Whether these are still the tiles of the previous category. */
  get isSwitching() {
    return Boolean(this.list?.isLoading && !this.list.isLoaded);
  }

  /** A failure ends the paging by scrolling; the resident asks again by tapping the footer or pulling down. */
  get hasMore() {
    return this.worksOwnerId > 0 && (this.list?.hasMore ?? false) && !this.list?.error;
  }

  get isLoadingMore() {
    return !this.isRefreshing && (this.list?.isLoaded ?? false) && (this.list?.isLoading ?? false);
  }

  get hasFailed() {
    return Boolean(this.list?.error);
  }

  /** The first page of the chosen category. */
  async loadWorks({ showToastOnError = true } = {}) {
    const { userId } = TokenService;
    if (userId !== this.worksOwnerId) {
      this.worksOwnerId = userId;
      this.previousWorks = [];
      this.forgetWorks();
    }
    if (userId > 0) await this.reporting(showToastOnError, (list) => list.refresh());
  }

  async loadMore() {
    if (this.hasMore) await this.reporting(true, (list) => list.loadMore());
  }

  /** Asks again for what has failed: the first page or a later one, and the profile card if there is none yet. */
  async retry() {
    this.previousWorks = this.works;
    this.fetchMissingCard();
    await this.reporting(true, (list) => list.retry());
  }

  /** Pulling down: says nothing when it fails, and what was there stays. */
  async refreshData() {
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    await this.loadCommunityStats();
    await this.loadWorks({ showToastOnError: false });
    this.isRefreshing = false;
  }

  selectCategory(index: number) {
    if (index === this.selectedCategory) return;
    this.previousWorks = this.works;
    this.selectedCategory = index;
    if (!this.list?.isLoaded) this.loadWorks();
  }

  /** After works were deleted elsewhere. They may stand in every category, so none is believed any more. */
  async refreshCurrentWorksCategory() {
    this.previousWorks = this.works;
    this.forgetWorks();
    const holdsOwnWorks = this.selectedCategory <= 1;
    if (holdsOwnWorks) await this.loadWorks({ showToastOnError: false });
  }

  private forgetWorks() {
    this.lists = this.newLists();
  }

  private newLists(): PagedList<MineWorkItem>[] {
    const userId = this.worksOwnerId;
    return categories.map(({ fetch }) => {
      const fetchItems = async (page: number) => {
        const { rows = [], total } = await fetch(userId, page);
        return { rows: rows.map(({ id, type, title, coverUrl }) => ({ id, type, title, coverUrl })), total };
      };
      return new PagedList(fetchItems, { size: minePageSize, end: 'total' });
    });
  }

  private async reporting(aloud: boolean, load: (list: PagedList<MineWorkItem>) => Promise<void>) {
    const { list } = this;
    if (!list || list.isLoading) return;
    await load(list);
    if (aloud && list.error && this.lists.includes(list)) toast(list.error);
  }

  // The profile card. Until it is there, the resident is who has signed in.

  get displayName() {
    return this.communityStats?.nickName || services.maybe(TokenService)?.userInfo?.nickName || '澄屿坊的粉';
  }

  get displayBio() {
    return this.communityStats?.remark || '如果你从来不迫使自己走出舒适区，便永远无法进步';
  }

  get displayUserId() {
    const id = this.communityStats?.userId || TokenService.userId;
    return id > 0 ? String(id) : hiddenId;
  }

  get profileTagText() {
    const { sex = '', age = 0 } = this.communityStats ?? {};
    return [this.dictionaryLabel(sex), age > 0 && `${age}岁`].filter(Boolean).join('  ');
  }

  get avatarUrl() {
    return this.communityStats?.avatar ?? services.maybe(TokenService)?.userInfo?.avatar ?? '';
  }

  get backgroundUrl() {
    return this.communityStats?.backgrounds ?? '';
  }

  /** Whoever hasn't said needs no label that tells so. */
  dictionaryLabel(sex: string) {
    return DictionaryService.to.getLabel('sys_user_sex', sex).replace(/^未知$/, '');
  }

  /** Told by the view, which alone knows how wide the text runs. */
  setBioOverflow(overflows: boolean) {
    this.isBioOverflow = overflows;
    if (!overflows) this.isBioExpanded = false;
  }

  toggleBio() {
    this.isBioExpanded = this.isBioOverflow && !this.isBioExpanded;
  }

  async copyUserId() {
    if (this.displayUserId === hiddenId) return;
    await copyText(this.displayUserId);
  }

  // Ways from here

  onWorkTap(work: MineWorkItem) {
    if ([1, 2].includes(work.type)) openPost(work);
    else toast('暂不支持该内容类型');
  }

  onMerchantTap() {
    const token = TokenService.to.token?.trim() ?? '';
    const user = TokenService.to.userInfo;
    if (!token || !user || user.userId <= 0) {
      printDebug(`[MerchantH5] open rejected, tokenPresent=${token !== ''}, userId=${user?.userId}`);
      toast('登录信息已失效，请重新登录');
      return;
    }
    if (!MerchantWebSession.baseUrl) {
      toast('商家端暂未开放，敬请期待');
      return;
    }
    const session = MerchantWebSession.authParameters(token, user.phone.trim(), user.userId);
    const url = MerchantWebSession.buildUri(session);
    printDebug(
      `[MerchantH5] opening merchant webview, url=${url.origin}${url.pathname}, authKeys=${Object.keys(session)}`,
    );
    nav.push('/common/web', {
      title: '商家端',
      url: url.href,
      headers: { Authorization: `Bearer ${token}` },
      initialStorage: session,
      enableMediaPermissionBridge: true,
      hideNavigationBar: true,
      reloadAfterInitialStorageInjection: true,
    });
  }
}
