import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { services } from '@/app/core/services';
import { asMap, type Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import type { CharityBannerModel } from '@/app/data/models/community_activity';
import { getAroundHelpList } from '@/app/data/providers/around_help';
import {
  getCharityActivityList,
  getCharityBannerList,
  getCharityHomeStatistics,
  getSocialAssistHomeList,
} from '@/app/data/providers/community_life';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { ensureSignedIn } from '../../ensure_signed_in';
import { followPlace } from '../../follow_place';
import { AroundHelpRefreshService } from '../../help/around_help_refresh_service';
import { activityLists, projectLists } from '../../open_lists';

const aroundHelpHome = '/welfare/arount/assist/home';

/** The preview tabs of the charity home. `route` is the page with the whole list. */
export const previews = [
  { word: '公益活动', route: '/charity/activity/list' },
  { word: '互帮互助', route: '/social/assist/home' },
  { word: '周边求助', route: aroundHelpHome },
];

const shown = 3;

export class CharityHomeController {
  readonly statistics = new Loaded(getCharityHomeStatistics);
  readonly banners = new Loaded(getCharityBannerList);
  readonly activities = new Loaded(async () => (await getCharityActivityList()).slice(0, shown));
  readonly socialAssists = new Loaded(async () =>
    (await getSocialAssistHomeList(1, 10)).rows.slice(0, shown),
  );
  readonly aroundHelps = new Loaded(async () => {
    const place = services.maybe(AppLocationService)?.currentLocation ?? AppLocationService.defaultLocation;
    return (await getAroundHelpList({ place })).rows.slice(0, shown);
  });
  tab = 0;

  constructor(entry: Entry) {
    const { tab, around_type, aroundType } = asMap(entry.args);
    if (tab === 'social') this.tab = 1;
    else if (tab === 'around' || Number.isInteger(around_type) || Number.isInteger(aroundType)) this.tab = 2;
    makeAutoObservable(this, {}, { autoBind: true });
    AroundHelpRefreshService.follow(entry, this.aroundHelps.refresh);
    followPlace(entry, this.aroundHelps.refresh);
    projectLists.follow(entry, this.socialAssists.refresh);
    activityLists.follow(entry, this.activities.refresh);
  }

  onInit() {
    this.refreshAll();
  }

  get parts() {
    const { statistics, banners, activities, socialAssists, aroundHelps } = this;
    return [statistics, banners, activities, socialAssists, aroundHelps];
  }

  async refreshAll() {
    await Promise.all(this.parts.map((part) => part.refresh()));
  }

  /** The city's name, cut to three characters to leave room for the search field. */
  get city(): string {
    const { city, province } = services.maybe(AppLocationService)?.currentLocation ?? {};
    const name = (city || province || AppLocationService.defaultLocation.city).replace(/市$/, '');
    return name.length > 3 ? `${name.slice(0, 3)}...` : name;
  }

  selectTab(tab: number) {
    this.tab = tab;
  }

  seeMore() {
    const { route = '' } = previews[this.tab] ?? {};
    openSignedIn(route);
  }
}

/** Opens one of the charity pages. That of requests for help begins with its list, not with the map. */
export function openSignedIn(route: string) {
  const args = route === aroundHelpHome ? { showType: 1, state: 0 } : undefined;
  if (ensureSignedIn()) nav.push(route, args);
}

export const openActivityDetail = (id: Int64) => nav.push('/community/activity/detail', id);

export function onBannerTap({ linkType, jumpType, linkUrl, orgActivityId }: CharityBannerModel) {
  if (linkType === 3 && linkUrl) nav.push('/common/web', { title: '', url: linkUrl, usePageTitle: true });
  if (linkType === 4 && jumpType === 4 && orgActivityId > 0) openActivityDetail(orgActivityId);
}
