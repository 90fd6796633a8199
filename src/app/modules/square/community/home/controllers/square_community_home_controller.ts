import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { PagedList } from '@/app/core/utils/paged_list';
import { getCommunityActivityList, getCommunityNoticeList } from '@/app/data/providers/community_notice';
import { getMaintenanceRequestList } from '@/app/data/providers/maintenance_request';
import { squareTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import { PropertyPaymentLists } from './property_payment_lists';

export const tabTitles = [
  '社区公告',
  '社区活动',
  '物业缴费',
  '物业报修',
  '物业投诉',
  '一键开门',
  '人脸门禁',
] as const;
export type EstateTab = (typeof tabTitles)[number];

/** The 社区服务 page, with a tab for each service of the property manager. */
export class SquareCommunityHomeController implements Controller {
  currentTab = 0;
  /** The server's message when it doesn't answer with a list of notices. */
  noNotices = '';
  readonly noticeList = new PagedList((page, size) => this.getNotices(page, size), { size: 15 });
  readonly activityList = new PagedList(getCommunityActivityList, { size: 15 });
  readonly bills: PropertyPaymentLists;
  /** The open requests and the handled ones. */
  readonly maintenanceLists = ([0, 1] as const).map(
    (status) => new PagedList((page, size) => getMaintenanceRequestList(status, page, size), { size: 50 }),
  );

  constructor(private readonly entry: Entry) {
    this.bills = new PropertyPaymentLists(entry);
    makeAutoObservable(this, { maintenanceLists: false }, { autoBind: true });
  }

  onInit() {
    this.noticeList.open();
    this.activityList.open();
    onReturn(this.entry, this.renew);
  }

  /** Refreshes the open tab: the resident may have added a request, or the property manager may have handled one. */
  private renew() {
    const lists: Partial<Record<EstateTab, { renew(): unknown }[]>> = {
      社区公告: [this.noticeList],
      社区活动: [this.activityList],
      物业缴费: this.bills.lists,
      物业报修: this.maintenanceLists,
    };
    const title = tabTitles[this.currentTab];
    for (const list of (title && lists[title]) ?? []) list.renew();
  }

  private async getNotices(page: number, size: number) {
    const reply = await getCommunityNoticeList(page, size);
    const isList = reply.code === 200 || reply.code === 0;
    this.noNotices = isList ? '' : reply.msg.trim() || '暂无社区公告';
    return reply;
  }

  onTabTap(tab: number) {
    const name = tabTitles[tab];
    if (tab === this.currentTab) return;
    if (name === '一键开门') {
      squareTracker.trackAction('click', '社区服务', { name });
      nav.push('/door-access');
    } else {
      squareTracker.trackAction('click', '切换社区服务', { name });
      this.currentTab = tab;
      // Loads the bills the first time, and again if that has failed.
      if (name === '物业缴费') this.bills.loadPropertyPayments();
    }
  }

  async refreshMaintenanceRequests() {
    await Promise.all(this.maintenanceLists.map((list) => list.refresh()));
  }
}
