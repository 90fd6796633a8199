import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { Loaded } from '@/app/core/utils/loaded';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { AroundHelpModel } from '@/app/data/models/around_help';
import { ActivityCardModel, CommunityOrgModel } from '@/app/data/models/community_activity';
import { SocialAssistModel } from '@/app/data/models/social_assist';
import { searchCommunityCharity } from '@/app/data/providers/community_life';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { SearchHistory } from '@/app/data/services/search_history';
import { followPlace } from '../../follow_place';
import { AroundHelpRefreshService } from '../../help/around_help_refresh_service';
import { activityLists, projectLists } from '../../open_lists';

/** Each search gets new lists, so that late responses to an earlier one aren't shown. */
const listsFor = (word: string) => ({
  organisations: new Loaded(() => searchCommunityCharity(word, 'organisations', CommunityOrgModel)),
  activities: new Loaded(() => searchCommunityCharity(word, 'activities', ActivityCardModel)),
  projects: new Loaded(() => searchCommunityCharity(word, 'projects', SocialAssistModel)),
  helps: new Loaded(() =>
    searchCommunityCharity(word, 'helps', AroundHelpModel, AppLocationService.to.currentLocation),
  ),
});
export type CharityResults = ReturnType<typeof listsFor>;

/** Searches organisations, activities, projects and requests for help, with a tab for each. */
export class CharitySearchController {
  readonly text = new TextController();
  readonly history = new SearchHistory('charity_search_history', 15);
  tab = 0;
  /** Nothing before the first search; each kind is searched when the resident turns to it. */
  results?: CharityResults = undefined;
  /** Number of searches, used as a React key: each search starts with new tabs. */
  searches = 0;
  #word = '';

  constructor(entry: Entry) {
    makeAutoObservable(this, { results: observableRef }, { autoBind: true });
    activityLists.follow(entry, () => this.renew('activities'));
    projectLists.follow(entry, () => this.renew('projects'));
    AroundHelpRefreshService.follow(entry, () => this.renew('helps'));
    // Stops after a failure: without a connection, a phone may have a new place each minute, and each would show one.
    followPlace(entry, () => !this.results?.helps.error && this.renew('helps'));
  }

  get isBlank() {
    return this.text.text === '';
  }

  search(typed: string) {
    const word = typed.trim();
    if (!word) return toast('请输入搜索内容');
    this.text.text = word;
    this.tab = 0;
    this.searches += 1;
    this.find(word);
    this.history.add(word);
  }

  /** Opens a tab. If the text has been changed since the last search, it searches for the new one. */
  selectCategory(tab: number) {
    this.tab = tab;
    const word = this.text.text.trim();
    if (word && word !== this.#word) this.find(word);
  }

  private find(word: string) {
    this.#word = word;
    this.results = listsFor(word);
  }

  private async renew(kind: keyof CharityResults) {
    const found = this.results?.[kind];
    if (found?.isOpened) await found.refresh();
  }
}
