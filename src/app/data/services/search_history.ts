import { makeAutoObservable } from 'mobx';
import { encodeJson } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { ownPreferences } from './own_preferences';

/** The resident's latest searches on one page, the newest first. `SearchedWords` shows them. */
export class SearchHistory {
  words: string[];

  constructor(
    private readonly key: string,
    private readonly most: number,
  ) {
    const stored = readJson(ownPreferences.get(key) ?? '');
    this.words = Array.isArray(stored) ? stored.map(String) : [];
    makeAutoObservable(this, {}, { autoBind: true });
  }

  add(word: string) {
    this.keep([word, ...this.words.filter((other) => other !== word)].slice(0, this.most));
  }

  remove(word: string) {
    this.keep(this.words.filter((other) => other !== word));
  }

  clear() {
    this.keep([]);
  }

  private keep(words: string[]) {
    this.words = words;
    ownPreferences.set(this.key, encodeJson(words));
  }
}
