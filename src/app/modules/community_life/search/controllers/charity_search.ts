import { makeAutoObservable, observableRef } from 'mobx';
import { Loaded } from '@/app/core/utils/loaded';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { AidProject, CharityActivity, Organisation } from '@/app/data/models/charity';
import { Help } from '@/app/data/models/mutual_help';
import { searchCharity } from '@/app/data/providers/charity';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { preferences } from '@/platform/preferences';

const historyKey = 'charity_search_history';
const most = 15;

/** Cleaned of blanks and of what is there twice. */
function readHistory(): string[] {
  try {
    const stored: unknown = JSON.parse(preferences.get(historyKey) ?? '[]');
    const words = Array.isArray(stored) ? stored.map((word) => String(word ?? '').trim()) : [];
    return [...new Set(words.filter(Boolean))].slice(0, most);
  } catch {
    return [];
  }
}

/** One word for organisations, activities, projects and requests, a kind at a time. */
export class CharitySearch {
  readonly text = new TextController();
  history = readHistory();
  /** What was searched for last. */
  word = '';
  tab = 0;
  readonly organisations = new Loaded(() => searchCharity(this.word, 1, Organisation));
  readonly activities = new Loaded(() => searchCharity(this.word, 2, CharityActivity));
  readonly projects = new Loaded(() => searchCharity(this.word, 3, AidProject));
  readonly helps = new Loaded(() => searchCharity(this.word, 4, Help, AppLocationService.to.currentLocation));

  constructor() {
    makeAutoObservable(
      this,
      {
        ...{ text: false, history: observableRef },
        ...{ organisations: false, activities: false, projects: false, helps: false },
      },
      { autoBind: true },
    );
  }

  search(typed: string) {
    const word = typed.trim();
    if (!word) return;
    this.text.text = word;
    this.word = word;
    this.tab = 0;
    this.keep([word, ...this.history.filter((one) => one !== word)].slice(0, most));
    // Each kind is searched when the resident turns to it.
    for (const list of [this.organisations, this.activities, this.projects, this.helps])
      list.value = undefined;
    this.organisations.reload();
  }

  select(tab: number) {
    this.tab = tab;
  }

  forget() {
    this.keep([]);
  }

  private keep(history: string[]) {
    this.history = history;
    preferences.set(historyKey, JSON.stringify(history));
  }
}
