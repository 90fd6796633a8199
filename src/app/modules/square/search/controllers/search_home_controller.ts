import { makeAutoObservable } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import { Loaded } from '@/app/core/utils/loaded';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { getSearchList, getSearchRankList } from '@/app/data/providers/search';
import { squareTracker } from '../../behavior/square_behavior_tracker';

/** Where a search begins: what the resident looked for before, and what everybody looks for. */
export class SearchHomeController {
  readonly text = new TextController();
  readonly history = new Loaded(getSearchList);
  readonly hotWords = new Loaded(getSearchRankList);

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
    this.history.open();
  }

  async refreshData() {
    await Promise.all([this.history.refresh(), this.hotWords.refresh()]);
  }

  async handleSearchTap(word = this.text.text) {
    this.text.text = word;
    squareTracker.recordSearch(word);
    await nav.push('/search/list', word);
    // The server has added the word to the history.
    this.history.refresh();
  }
}
