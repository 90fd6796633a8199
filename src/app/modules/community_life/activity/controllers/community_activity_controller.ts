import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { onReturn } from '@/app/core/navigation/on_return';
import { PagedList } from '@/app/core/utils/paged_list';
import { getCommunityActivities, getCommunityFrontActivityList } from '@/app/data/providers/community_life';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { activityLists } from '../../open_lists';

export const activityFilters: [word: string, state: number][] = [
  ['全部', 0],
  ['已报名', 1],
  ['待签到', 2],
  ['进行中', 3],
  ['已结束', 4],
  ['评选中', 10],
  ['评选结束', 11],
];

const pages = {
  '/charity/activity/list': { shows: 'all', title: '公益活动', empty: '暂无公益活动' },
  '/community/activity/my': { shows: 'mine', title: '我的活动', empty: '暂无活动记录' },
  '/community/activity/follow': { shows: 'followed', title: '关注活动', empty: '暂无关注活动' },
} as const;

/** All activities, those that the resident takes part in, or those they follow: the route says which. */
export class CommunityActivityController {
  readonly page;
  chosen = 0;
  readonly list;

  constructor(entry: Entry) {
    this.page = pages[entry.name as keyof typeof pages];
    const { shows } = this.page;
    const fetch = (page: number, size: number) => {
      if (shows === 'all')
        return getCommunityFrontActivityList(AppLocationService.to.currentLocation, page, size);
      return getCommunityActivities(shows, activityFilters[this.chosen]?.[1] ?? 0, page, size);
    };
    this.list = new PagedList(fetch, { end: 'shortPage', idOf: ({ id }) => id });
    makeAutoObservable(this, { page: false }, { autoBind: true });
    activityLists.follow(entry, this.list.renew);
    // Activities begin and end meanwhile.
    onReturn(entry, this.list.renew);
  }

  selectFilter(filter: number) {
    this.chosen = filter;
    this.list.reload();
  }
}
