import { type NavigationEvent, nav } from '@/app/core/navigation/navigator';
import type { BehaviorEvent } from '@/app/core/utils/behavior_reporter';
import { type Int64, isMap } from '@/app/core/utils/json_value';
import {
  PageTracker,
  type TrackedPage,
  type TrackedTarget,
  trackedPages,
} from '@/app/core/utils/page_tracker';

const community = '/square/community';
const pages = trackedPages([
  ['/square/home', '社区广场', '广场首页'],
  ['/discovery/rank', '公益排行榜', '公益排行榜'],
  ['/release/home', '发布内容', '内容发布'],
  ['/release/imgt', '发布图文', '图文发布'],
  ['/square/release/video', '发布视频', '视频发布'],
  ['/square/camera/video', '拍摄视频', '视频拍摄'],
  ['/release/secondh', '发布二手闲置', '二手闲置发布'],
  ['/release/house', '发布房屋租售', '房屋租售发布'],
  ['/release/employment', '发布灵活用工', '灵活用工发布'],
  ['/imgt/list', '图文列表', '图文内容'],
  ['/imgt/detail', '图文详情', '图文内容'],
  ['/square/imgt/imgd', '动态详情', '动态内容'],
  ['/square/video/info', '视频详情', '视频内容'],
  ['/search/home', '广场搜索', '内容搜索'],
  ['/search/list', '搜索结果', '内容搜索'],
  ['/user/follow', '用户主页', '广场用户'],
  ['/secondh/home', '二手闲置', '二手闲置'],
  ['/square/secondh/detail', '二手闲置详情', '二手闲置'],
  ['/house/home', '房屋租售', '房屋租售'],
  ['/house/detail', '房屋租售详情', '房屋租售'],
  ['/employment/home', '灵活用工', '灵活用工'],
  ['/employment/detail', '灵活用工详情', '灵活用工'],
  [`${community}/home`, '社区服务', '社区服务'],
  [`${community}/info`, '社区公告详情', '社区公告'],
  [`${community}/act`, '社区活动详情', '社区活动'],
  [`${community}/act-signup`, '社区活动报名', '社区活动'],
  [`${community}/maintenance-request/report`, '提交报事报修', '报事报修'],
  [`${community}/maintenance-request/detail`, '报事报修详情', '报事报修'],
  [`${community}/maintenance-request/feedback`, '报事报修反馈', '报事报修'],
  [`${community}/property-complaint/report`, '提交物业投诉', '物业投诉'],
  [`${community}/property-complaint/detail`, '物业投诉详情', '物业投诉'],
  [`${community}/property-complaint/feedback`, '物业投诉反馈', '物业投诉'],
  [`${community}/property-payment/detail`, '物业缴费详情', '物业缴费'],
  [`${community}/communityActivityClickSignInButton`, '活动签到', '社区活动'],
  [`${community}/communityActivitySigningInStatus`, '活动签到状态', '社区活动'],
  [`${community}/signedOutSuccessfully`, '活动签退成功', '社区活动'],
]);

const follow: TrackedPage = { route: '/square/home/follow', name: '社区广场-关注', category: '关注内容流' };
const discovery: TrackedPage = {
  route: '/square/home/discovery',
  name: '社区广场-发现',
  category: '广场发现',
};
const city: TrackedPage = { route: '/square/home/city', name: '社区广场-同城', category: '同城内容流' };
const channels = [follow, discovery, city];

const first = (json: Record<string, unknown>, ...keys: string[]) =>
  keys.map((key) => String(json[key] ?? '').trim()).find(Boolean);

/** The id and name of what a page shows, if its arguments contain them. */
function targetOf(args: unknown): TrackedTarget {
  if (isMap(args))
    return {
      id: first(args, 'id', 'postId', 'userId', 'activityId', 'orderId'),
      name: first(args, 'name', 'title', 'activityName', 'nickName'),
    };
  return ['string', 'number', 'bigint'].includes(typeof args) ? { id: String(args).trim() } : {};
}

/** Reports to the server what residents view and do in the square and its pages. Nothing waits for these reports. */
export class SquareBehaviorTracker extends PageTracker {
  static readonly instance = new SquareBehaviorTracker();

  /** The channel of the square's tab, and whether that tab is the one in view. */
  private embedded?: TrackedPage;
  private isEmbeddedShown = false;

  private pageForRoute(route: string | undefined): TrackedPage | undefined {
    if (route === '/main/tab') return this.isEmbeddedShown ? this.embedded : undefined;
    return route === undefined ? undefined : pages.get(route);
  }

  protected follow({ kind, page, other }: NavigationEvent) {
    const entered = kind === 'pop' ? other : page;
    const left = kind === 'pop' ? page : other;
    const from = this.pageForRoute(left?.name);
    const to = this.pageForRoute(entered?.name);
    if (from && (kind === 'pop' || entered?.name !== left?.name)) {
      const id = kind === 'pop' ? undefined : targetOf(page.args).id;
      const name = to?.name ?? entered?.name;
      this.send(from, 'click', kind === 'pop' ? '返回' : '页面跳转', { id, name });
    }
    if (to) this.trackBrowse(to, entered?.args);
    else if (from || kind === 'pop') this.reporter.currentPage = undefined;
  }

  /** Called when the square's tab is selected. */
  showEmbeddedPage(channel: number) {
    const page = channels[channel] ?? discovery;
    if (this.isEmbeddedShown && this.embedded === page) return;
    this.isEmbeddedShown = true;
    this.embedded = page;
    this.trackBrowse(page);
  }

  /** Called when the resident goes from the square to another tab. */
  hideEmbeddedPage(tab: string) {
    if (!this.isEmbeddedShown || !this.embedded) return;
    this.send(this.embedded, 'click', '切换主导航', { name: tab });
    this.isEmbeddedShown = false;
    this.reporter.currentPage = undefined;
  }

  /** Called when another channel opens. `isTapped` is false if the resident didn't choose it. */
  selectEmbeddedPage(channel: number, isTapped = true) {
    const page = channels[channel] ?? discovery;
    if (!this.isEmbeddedShown || page === this.embedded) return;
    if (this.embedded && isTapped) this.send(this.embedded, 'click', '切换广场频道', { name: page.name });
    this.embedded = page;
    this.trackBrowse(page);
  }

  recordBrowseContent(id: Int64, name: string) {
    this.trackAction('browse', '浏览关注视频', { id, name });
  }

  recordShare(id: Int64, name: string) {
    this.trackAction('share', '分享内容', { id, name });
  }

  recordLike(isLiked: boolean, id: Int64) {
    this.trackAction('like', isLiked ? '点赞内容' : '取消点赞', { id });
  }

  recordSearch(keyword: string, category = '搜索内容') {
    this.trackAction('search', category, {}, { searchKeyword: keyword.trim() });
  }

  /**
   * Reports any other action, such as a click, a follow, an order or a payment. It is reported for the page in view or,
   * if that one isn't tracked, for the square's open channel.
   */
  trackAction(
    level: string,
    category: string,
    target: TrackedTarget = {},
    more: Partial<BehaviorEvent> = {},
  ) {
    const page = this.pageForRoute(nav.current) ?? (this.isEmbeddedShown ? this.embedded : undefined);
    if (page) this.send(page, level, category, target, more);
  }

  private trackBrowse(page: TrackedPage, args?: unknown) {
    this.reporter.currentPage = { pageUrl: page.route, pageName: page.name };
    this.send(page, 'browse', page.category, targetOf(args));
  }
}

export const squareTracker = SquareBehaviorTracker.instance;
