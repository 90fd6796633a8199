import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { encodeJson } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { ownPreferences } from '@/app/data/services/own_preferences';

const wordsKey = 'watch_history_search_history';

function readWords(): string[] {
  const stored = readJson(ownPreferences.get(wordsKey) ?? '');
  return Array.isArray(stored) ? stored.map(String) : [];
}

export class WatchHistorySearchController {
  readonly field = new TextController();
  /** What the resident searched before, the latest first. */
  words = readWords();

  constructor(private readonly entry: Entry<'/watch/history/search'>) {
    makeAutoObservable<this, 'entry'>(this, { entry: false }, { autoBind: true });
  }

  search(text: string) {
    const word = text.trim();
    if (!word) return;
    this.words = [word, ...this.words.filter((other) => other !== word)].slice(0, 20);
    ownPreferences.set(wordsKey, encodeJson(this.words));
    this.entry.close(word);
  }
}
