import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { PagedList } from '@/app/core/utils/paged_list';
import { getCommunityActivityList, getCommunityNoticeList } from '@/app/data/providers/community_notice';
import { BillLists } from './bill_lists';

export const tabs = ['社区公告', '社区活动', '物业缴费', '一键开门'] as const;

/** All that residents have to do with the property manager. */
export class CommunityHomeController implements Controller {
  tab = 0;
  /** What the server says in place of a list. */
  noNotices = '';
  readonly notices = new PagedList((page, size) => this.getNotices(page, size), { size: 15 });
  readonly activities = new PagedList(getCommunityActivityList, { size: 15 });
  readonly bills: BillLists;

  constructor(entry: Entry) {
    this.bills = new BillLists(entry);
    makeAutoObservable(this, { notices: false, activities: false, bills: false }, { autoBind: true });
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
    if (tabs[tab] === '一键开门') nav.push('/door-access');
    else this.tab = tab;
  }
}
