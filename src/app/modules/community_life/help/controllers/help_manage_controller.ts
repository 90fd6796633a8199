import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { onReturn } from '@/app/core/navigation/on_return';
import { PagedList } from '@/app/core/utils/paged_list';
import {
  applicationStates,
  type HelpProjectModel,
  projectStates,
  publishedLists,
  volunteerCall,
} from '@/app/data/models/around_help';
import { getHelpProjects, type HelpManageTab } from '@/app/data/providers/around_help';
import { AroundHelpRefreshService } from '../around_help_refresh_service';

type HelpFilter = [word: string, state: number];

const { waiting, accepted, refused, signedIn, settled, cancelled: withdrawn } = applicationStates;
const published: HelpFilter[] = [
  ['待付款', publishedLists.unpaid],
  ['已发布', publishedLists.open],
  ['进行中', publishedLists.underway],
  ['已完成', publishedLists.done],
  ['已结束', publishedLists.over],
];
const applied: HelpFilter[] = [
  ['全部', 0],
  ['申请中', waiting],
  ['未签到', accepted],
  ['未结算', signedIn],
  ['已完成', settled],
  ['已取消', withdrawn],
  ['被驳回', refused],
];

/** One of the two tabs, with its own filter. */
export class HelpProjects {
  chosen: number;
  readonly list = new PagedList((page, size) => getHelpProjects(this.side, this.state, page, size), {
    end: 'shortPage',
  });

  constructor(
    readonly side: HelpManageTab,
    readonly filters: HelpFilter[],
    list?: number,
  ) {
    this.chosen = Math.max(
      0,
      filters.findIndex(([, state]) => state === list),
    );
    makeAutoObservable(this, { filters: false }, { autoBind: true });
  }

  private get state() {
    return this.filters[this.chosen]?.[1] ?? 0;
  }

  selectFilter(filter: number) {
    this.chosen = filter;
    this.list.reload();
  }
}

/** The resident's own requests, and their applications for those of others. */
export class HelpManageController {
  tab: number;
  readonly sides: HelpProjects[];

  constructor(entry: Entry<'/help/manage'>) {
    const { tab = 0, list } = entry.args ?? {};
    this.tab = tab >= 1 ? 1 : 0;
    this.sides = [new HelpProjects('published', published, list), new HelpProjects('applied', applied)];
    makeAutoObservable(this, { sides: false }, { autoBind: true });
    const renew = () =>
      Promise.all(this.sides.filter(({ list }) => list.isLoaded).map(({ list }) => list.renew()));
    AroundHelpRefreshService.follow(entry, renew);
    // Neighbours change these requests, too, by applying or answering.
    onReturn(entry, renew);
  }

  select(tab: number) {
    this.tab = tab;
    this.sides[tab]?.list.reopen();
  }
}

const { unpaid, cancelled, done, refunded, ended, unpublished } = projectStates;

/** Opens the page for the project's current state. */
export function onProjectTap(
  side: HelpManageTab,
  { id, helpType, state, responseId, responseState, sumMoney }: HelpProjectModel,
) {
  const args = { circumId: id, responseId, state };
  const isVolunteerCall = helpType === volunteerCall;
  if (side === 'applied') {
    if (isVolunteerCall) return nav.push('/periphery/circum/detal', { circumId: id });
    const isOver = responseState === settled;
    return nav.push(isOver ? '/help/manage/apply-complete' : '/help/manage/apply-detail', args);
  }
  if (state === unpaid) return nav.push('/help/manage/pay', { circumId: id, money: sumMoney });
  const isClosed = state === cancelled || (state === refunded && !isVolunteerCall);
  if (isClosed) return nav.push('/help/manage/close', args);
  const isOver = [done, refunded, ended, unpublished].includes(state);
  if (isVolunteerCall)
    return nav.push(isOver ? '/help/manage/volunteer-complete' : '/help/manage/volunteer-detail', args);
  return nav.push(isOver ? '/help/manage/complete' : '/help/manage/publish-detail', args);
}
