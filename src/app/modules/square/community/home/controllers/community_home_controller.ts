import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { PagedList } from '@/app/core/utils/paged_list';
import type { CommunityActiveModel } from '@/app/data/models/community_active_model';
import { getCommunityActivityList, getCommunityNoticeList } from '@/app/data/providers/community_notice';
import { getRepairRequests } from '@/app/data/providers/repair_request';
import { squareTracker } from '@/app/modules/square/behavior/square_behavior_tracker';
import { BillLists } from './bill_lists';

export const tabs = [
  '社区公告',
  '社区活动',
  '物业缴费',
  '物业报修',
  '物业投诉',
  '一键开门',
  '人脸门禁',
] as const;

/** All that residents have to do with the property manager. */
export class CommunityHomeController implements Controller {
  tab = 0;
  /** What the server says in place of a list. */
  noNotices = '';
  readonly notices = new PagedList((page, size) => this.getNotices(page, size), { size: 15 });
  readonly activities = new PagedList(getCommunityActivityList, { size: 15 });
  readonly bills: BillLists;
  /** Those that wait, and those that are done. */
  readonly repairs = ([0, 1] as const).map(
    (status) => new PagedList((page, size) => getRepairRequests(status, page, size), { size: 50 }),
  );

  constructor(entry: Entry) {
    this.bills = new BillLists(entry);
    makeAutoObservable(
      this,
      { notices: false, activities: false, bills: false, repairs: false },
      { autoBind: true },
    );
  }

  onInit() {
    this.notices.open();
    this.activities.open();
  }

  private async getNotices(page: number, size: number) {
    const reply = await getCommunityNoticeList(page, size);
    const isList = reply.code === 200 || reply.code === 0;
    this.noNotices = isList ? '' : reply.msg.trim();
    return reply;
  }

  choose(tab: number) {
    const name = tabs[tab];
    if (tab === this.tab) return;
    if (name === '一键开门') {
      squareTracker.record('click', '社区服务', { name });
      nav.push('/door-access');
    } else {
      squareTracker.record('click', '切换社区服务', { name });
      this.tab = tab;
    }
  }

  async openActivity({ id }: CommunityActiveModel) {
    if (await nav.push('/square/community/act', id)) this.activities.refresh();
  }

  async refreshRepairs() {
    await Promise.all(this.repairs.map((list) => list.refresh()));
  }

  async reportRepair() {
    if (await nav.push('/square/community/maintenance-request/report')) this.refreshRepairs();
  }
}
