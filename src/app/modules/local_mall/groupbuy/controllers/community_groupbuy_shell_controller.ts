import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import type { CommunityGroupbuyRecentModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import {
  getCommunityGroupbuyMessageList,
  getCommunityGroupbuyRecentList,
  getCommunityGroupbuyUnreadMessageCount,
} from '@/app/data/providers/community_groupbuy';
import { mallTracker } from '../../local_mall_behavior_tracker';
import { CommunityGroupbuyOrderController } from './community_groupbuy_order_controller';

export const groupTabs = { home: 0, recent: 1, messages: 2, orders: 3 };

/** The four tabs of group buying. */
export class CommunityGroupbuyShellController {
  currentTab: number;
  readonly unreadCount = new Loaded(getCommunityGroupbuyUnreadMessageCount);
  readonly recent = new PagedList(getCommunityGroupbuyRecentList, { end: 'shortPage' });
  readonly messages = new PagedList(
    async (page) => {
      const found = await getCommunityGroupbuyMessageList(page);
      // Messages count as read once they are shown.
      this.unreadCount.value = 0;
      // An answer that is still on its way may have counted them.
      if (this.unreadCount.isLoading) this.unreadCount.refresh();
      return found;
    },
    { end: 'shortPage' },
  );

  #hasOrders: boolean;

  constructor(private readonly entry: Entry<'/local-mall/groupbuy/index'>) {
    const asked = Number(JsonValue.intValue(entry.args?.tab));
    this.currentTab = Math.min(groupTabs.orders, Math.max(groupTabs.home, asked));
    this.#hasOrders = this.currentTab === groupTabs.orders;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.unreadCount.open();
    // Their texts say how long ago they came.
    onReturn(this.entry, () => this.currentTab === groupTabs.messages && this.messages.renew());
  }

  onReady() {
    if (this.currentTab !== groupTabs.home) mallTracker.selectGroupbuyShellTab(this.currentTab);
  }

  selectTab(tab: number) {
    if (tab === this.currentTab) return;
    mallTracker.selectGroupbuyShellTab(tab);
    this.currentTab = tab;
    if (tab === groupTabs.messages) this.messages.renew();
    else this.unreadCount.refresh();
    if (tab !== groupTabs.orders) return;
    // When the tab is opened for the first time, its list loads by itself.
    if (this.#hasOrders) this.entry.find(CommunityGroupbuyOrderController).lists.renew();
    this.#hasOrders = true;
  }

  /** Shows the up-to-date orders after a purchase. */
  showOrders() {
    if (this.currentTab !== groupTabs.orders) return this.selectTab(groupTabs.orders);
    mallTracker.selectGroupbuyShellTab(groupTabs.orders);
    this.entry.find(CommunityGroupbuyOrderController).lists.renew();
  }

  openLeader(group: CommunityGroupbuyRecentModel) {
    mallTracker.recordClick('查看团长', { id: group.groupMasterId, name: group.siteName });
    nav.push('/local-mall/groupbuy/leader', group);
  }
}
