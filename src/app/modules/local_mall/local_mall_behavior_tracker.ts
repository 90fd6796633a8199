import type { Entry } from '@/app/core/navigation/entry';
import type { NavigationEvent } from '@/app/core/navigation/navigator';
import type { PayWay } from '@/app/core/payment/pay_ways';
import type { BehaviorEvent } from '@/app/core/utils/behavior_reporter';
import { isMap, type Json } from '@/app/core/utils/json_value';
import {
  PageTracker,
  type TrackedPage,
  type TrackedTarget,
  trackedPages,
} from '@/app/core/utils/page_tracker';
import type { MallProduct } from '@/app/data/models/mall_product';
import { payTypes, wayNames } from '@/app/data/providers/pay';

const pages = trackedPages([
  ['/mall', '本地商圈', '本地商圈首页'],
  ['/mall/home-service', '上门服务', '上门服务首页'],
  ['/mall/search', '商圈搜索', '商品搜索'],
  ['/mall/category', '商圈分类', '商品分类'],
  ['/mall/common-first-type', '商圈一级分类', '一级分类'],
  ['/mall/common-second-type', '商圈二级分类', '二级分类'],
  ['/mall/service-list', '服务列表', '服务列表'],
  ['/mall/service-detail', '服务详情', '服务详情'],
  ['/mall/store-detail', '服务商家详情', '商家详情'],
  ['/mall/shop-detail', '商圈店铺详情', '店铺详情'],
  ['/mall/shop-comments', '店铺评价', '店铺评价'],
  ['/mall/discount-buy', '优惠买单', '优惠买单'],
  ['/mall/discount-explain', '买单说明', '买单说明'],
  ['/mall/store-qualification', '商家资质', '商家资质'],
  ['/mall/confirm-order', '确认订单', '确认订单'],
  ['/mall/pay', '商圈收银台', '订单支付'],
  ['/mall/pay-success', '支付成功', '支付结果'],
  ['/mall/my-order', '商圈订单', '我的订单'],
  ['/mall/order-detail', '商圈订单详情', '订单详情'],
  ['/mall/refund', '申请退款', '订单退款'],
  ['/mall/comment', '发表评价', '订单评价'],
  ['/mall/address-select', '选择地址', '地址选择'],
  ['/mall/coupon-select', '选择优惠券', '优惠券选择'],
  ['/mall/picker-select', '选择自提人', '自提人选择'],
  ['/mall/pickup-point', '选择自提点', '自提点选择'],
  ['/mall/group-detail', '到店团购详情', '团购商品详情'],
  ['/mall/recent-group', '近期跟团', '近期跟团'],
  ['/mall/messages', '商圈消息', '商圈消息'],
  ['/mall/profile', '商圈个人中心', '商圈个人中心'],
  ['/mall/order-manage', '商圈订单管理', '订单管理'],
  ['/mall/store-group-buy', '到店团购', '到店团购首页'],
  ['/mall/community-group-buy', '社区团购', '社区团购首页'],
  ['/community/groupbuy/home', '社区团购商品', '社区团购商品'],
  ['/local-mall/groupbuy/index', '社区团购', '社区团购首页'],
  ['/local-mall/groupbuy/leader', '团长主页', '团长主页'],
  ['/local-mall/groupbuy/category', '社区团购分类', '团购分类'],
  ['/local-mall/groupbuy/skill/list', '团购秒杀', '秒杀列表'],
  ['/local-mall/groupbuy/skill/detail', '团购秒杀详情', '秒杀详情'],
  ['/local-mall/groupbuy/detail', '社区团购详情', '团购商品详情'],
  ['/local-mall/groupbuy/confirm-order', '团购确认订单', '团购下单'],
  ['/local-mall/groupbuy/order', '团购订单', '团购订单'],
  ['/local-mall/groupbuy/order/detail', '团购订单详情', '团购订单详情'],
]);

const home: TrackedPage = { route: '/main/tab/local-mall', name: '本地商圈', category: '本地商圈首页' };

const groupBuying = '/local-mall/groupbuy/index';
const groupTabs: TrackedPage[] = [
  { route: `${groupBuying}/home`, name: '社区团购-首页', category: '社区团购首页' },
  { route: `${groupBuying}/recent`, name: '社区团购-近期跟团', category: '近期跟团' },
  { route: `${groupBuying}/messages`, name: '社区团购-消息', category: '团购消息' },
  { route: `${groupBuying}/orders`, name: '社区团购-订单', category: '团购订单' },
];

/** The first non-empty value under one of the keys, in `value` itself or in its `product`, `order` or `item`. */
function find(value: unknown, keys: string[]): string | undefined {
  if (!isMap(value)) return undefined;
  const own = keys.map((key) => String(value[key] ?? '').trim()).find(Boolean);
  return own ?? [value.product, value.order, value.item].map((inner) => find(inner, keys)).find(Boolean);
}

/** The id and name of what a page shows, read from its arguments. */
function targetOf(args: unknown): TrackedTarget {
  if (!isMap(args)) return { id: args };
  // "productId" comes first: the "id" of a `MallProduct` is the app's own, and the server doesn't know it.
  const idKeys = ['productId', 'id', 'orderId', 'tenantId', 'shopId', 'masterId'];
  return {
    id: find(args, idKeys),
    name: find(args, ['name', 'title', 'productName', 'shopName', 'tenantName', 'className']),
  };
}

/** Reports page views and actions in the mall and in group buying to the server, in the background. */
export class LocalMallBehaviorTracker extends PageTracker {
  static readonly instance = new LocalMallBehaviorTracker();

  /** The page that actions are reported for. */
  private page?: TrackedPage;
  private isHomeShown = false;

  protected follow({ kind, page, other }: NavigationEvent) {
    if (kind === 'pop') this.trackBack(page, other);
    else this.trackOpening(page, other);
  }

  private trackBack(closed: Entry, below?: Entry) {
    const left = pages.get(closed.name) ?? this.page;
    const shown = below && pages.get(below.name);
    if (left) this.send(left, 'click', '返回', { name: shown?.name ?? below?.name });
    if (shown) this.browse(shown, below?.args);
    else if (this.isHomeShown) this.browse(home);
    else this.page = undefined;
  }

  private trackOpening(opened: Entry, before?: Entry) {
    const next = pages.get(opened.name);
    const from = this.page ?? (before && pages.get(before.name));
    if (from && opened.name !== before?.name)
      this.send(from, 'click', '页面跳转', { id: targetOf(opened.args).id, name: next?.name ?? opened.name });
    if (next) this.browse(next, opened.args);
    else this.page = undefined;
  }

  /** The mall's tab came into view. */
  showEmbeddedHome() {
    if (this.isHomeShown && this.page === home) return;
    this.isHomeShown = true;
    this.browse(home);
  }

  /** The mall's tab was left for another one. */
  hideEmbeddedHome(tab: string) {
    if (!this.isHomeShown) return;
    this.record('click', '切换主导航', { name: tab });
    this.isHomeShown = false;
    this.page = undefined;
  }

  /** Group buying shows one of its four tabs. */
  selectGroupbuyShellTab(tab: number) {
    const next = groupTabs[tab] ?? (groupTabs[0] as TrackedPage);
    if (next === this.page) return;
    this.record('click', '切换团购导航', { name: next.name });
    this.browse(next);
  }

  recordClick(category: string, target?: TrackedTarget, filterConditions?: Json) {
    this.record('click', category, target, { filterConditions });
  }

  clickProduct(category: string, { productId, title, kind, tenantId }: MallProduct) {
    const filters = { sourceType: kind, ...(tenantId > 0 && { tenantId }) };
    this.recordClick(category, { id: productId, name: title }, filters);
  }

  clickPayWay(way: PayWay) {
    this.recordClick('选择支付方式', { id: payTypes[way], name: wayNames[way] });
  }

  recordSearch(searchKeyword: string, filterConditions: Json) {
    this.record('search', '商品搜索', {}, { searchKeyword, filterConditions, sortMethod: '综合排序' });
  }

  /** Reports an action on the current page, such as an order, a payment, a share or a favourite. */
  record(level: string, category: string, target: TrackedTarget = {}, more: Partial<BehaviorEvent> = {}) {
    if (this.page) this.send(this.page, level, category, target, more);
  }

  private browse(page: TrackedPage, args?: unknown) {
    this.page = page;
    this.send(page, 'browse', page.category, targetOf(args));
  }
}

export const mallTracker = LocalMallBehaviorTracker.instance;
