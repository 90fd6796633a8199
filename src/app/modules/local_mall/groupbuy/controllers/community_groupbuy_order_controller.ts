import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { followOrders } from '@/app/core/navigation/open_lists';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import { TabLists } from '@/app/core/utils/tab_lists';
import type {
  CommunityGroupbuyOrderAttentionModel,
  GroupbuyOrderModel,
} from '@/app/data/models/groupbuy/groupbuy_order';
import {
  getCommunityGroupbuyOrderAttention,
  getCommunityGroupbuyOrderList,
} from '@/app/data/providers/community_groupbuy';
import { mallTracker } from '../../local_mall_behavior_tracker';

const states: [word: string, state: number, count?: keyof CommunityGroupbuyOrderAttentionModel][] = [
  ['全部', 0],
  ['待发货', 2, 'noSendTotal'],
  ['配送中', 3, 'deliveryTotal'],
  ['待取货', 4, 'noTakeTotal'],
  ['已退货', 6],
];

/** The resident's group-buying orders, with a tab for each state. */
export class CommunityGroupbuyOrderController {
  private readonly counts = new Loaded(getCommunityGroupbuyOrderAttention);
  readonly lists: TabLists<GroupbuyOrderModel>;

  constructor(entry: Entry) {
    const asked = states.findIndex(([, state]) => state === JsonValue.intValue(entry.arg('type'), -1));
    const tab = asked < 0 ? Number(JsonValue.intValue(entry.arg('index'))) : asked;
    this.lists = new TabLists(
      states.map(([word, state, count]) => ({
        word,
        list: new PagedList(
          (page) => {
            // The numbers on the badges change with the orders.
            if (page === 1) this.counts.refresh();
            return getCommunityGroupbuyOrderList(state, page);
          },
          { end: 'shortPage' },
        ),
        badge: () => (count && this.counts.value?.[count]) || 0,
      })),
      states[tab] ? tab : 0,
    );
    followOrders(entry, this.lists.renew);
  }

  selectMainTab = (tab: number) => {
    if (tab === this.lists.tab) return;
    const [name, id] = states[tab] ?? [];
    mallTracker.recordClick('切换团购订单状态', { id, name });
    this.lists.select(tab);
  };

  openDetail = ({ id, displayTitle: name }: GroupbuyOrderModel) => {
    mallTracker.recordClick('查看团购订单详情', { id, name });
    nav.push('/local-mall/groupbuy/order/detail', { orderId: id });
  };
}

/** A type of its own, because `Entry.put` would otherwise reuse the controller of the group-buying page underneath. */
export class CommunityGroupbuyOrderPageController extends CommunityGroupbuyOrderController {}
