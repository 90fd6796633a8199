import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { SearchHistory } from '@/app/data/services/search_history';

export class WatchHistorySearchController {
  readonly field = new TextController();
  readonly history = new SearchHistory('watch_history_search_history', 20);

  constructor(private readonly entry: Entry<'/watch/history/search'>) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  submitSearch(text: string) {
    const word = text.trim();
    if (!word) return;
    this.history.add(word);
    this.entry.close(word);
  }
}
