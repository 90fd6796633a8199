import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import type { LeaderGroup } from '@/app/data/models/group_buying/group_news';
import { getGroupMessages, getRecentGroups, getUnreadGroupMessages } from '@/app/data/providers/group_buying';
import { mallTracker } from '../../local_mall_behavior_tracker';
import { GroupOrdersController } from './group_orders_controller';

export const groupTabs = { home: 0, recent: 1, messages: 2, orders: 3 };

/** The four tabs of group buying. */
export class GroupShellController {
  tab: number;
  readonly unread = new Loaded(getUnreadGroupMessages);
  readonly recent = new PagedList(getRecentGroups, { end: 'shortPage' });
  readonly messages = new PagedList(
    async (page) => {
      const found = await getGroupMessages(page);
      // Whoever has them before their eyes has read them.
      this.unread.value = 0;
      return found;
    },
    { end: 'shortPage' },
  );

  constructor(private readonly entry: Entry<'/local-mall/groupbuy/index'>) {
    const asked = Number(JsonValue.intValue(entry.args?.tab));
    this.tab = Math.min(groupTabs.orders, Math.max(groupTabs.home, asked));
    makeAutoObservable<this, 'entry'>(
      this,
      { entry: false, unread: false, recent: false, messages: false },
      { autoBind: true },
    );
  }

  onInit() {
    this.unread.open();
  }

  onReady() {
    if (this.tab !== groupTabs.home) mallTracker.selectGroupbuyShellTab(this.tab);
  }

  select(tab: number) {
    if (tab === this.tab) return;
    mallTracker.selectGroupbuyShellTab(tab);
    this.tab = tab;
    if (tab === groupTabs.messages) this.messages.refresh();
    else this.unread.refresh();
    if (tab === groupTabs.orders) this.entry.find(GroupOrdersController).refresh();
  }

  /** After something was bought. */
  showOrders() {
    if (this.tab === groupTabs.orders) this.entry.find(GroupOrdersController).refresh();
    else this.select(groupTabs.orders);
  }

  openLeader(group: LeaderGroup) {
    mallTracker.recordClick('查看团长', { id: group.masterId, name: group.siteName });
    nav.push('/local-mall/groupbuy/leader', group);
  }
}
