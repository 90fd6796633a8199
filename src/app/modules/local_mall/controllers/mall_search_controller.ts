import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { encodeJson } from '@/app/core/utils/json_value';
import { PagedList } from '@/app/core/utils/paged_list';
import { readJson } from '@/app/core/utils/readers';
import { TextController } from '@/app/core/widgets/element/text_controller';
import type { MallProduct } from '@/app/data/models/mall_product';
import { searchLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { preferences } from '@/platform/preferences';
import { mallTracker } from '../local_mall_behavior_tracker';

const historyKey = 'local_mall_search_history';

function readHistory(): string[] {
  const stored = readJson(preferences.get(historyKey) ?? '');
  return Array.isArray(stored) ? stored.map(String) : [];
}

export class MallSearchController {
  readonly field = new TextController();
  /** What is being searched; empty until the first search. */
  keyword = '';
  /** The latest first. */
  history: string[];
  readonly products: PagedList<MallProduct>;

  private readonly mallType: string;

  constructor({ args = {} }: Entry<'/mall/search'>) {
    const { keyword = '', mallType = '' } = args;
    this.mallType = mallType;
    this.history = readHistory();
    this.products = new PagedList((page) =>
      searchLocalMallProducts({
        page,
        mallType,
        content: this.keyword,
        place: AppLocationService.to.currentLocation,
      }),
    );
    makeAutoObservable(this, { products: false }, { autoBind: true });
    this.search(keyword);
  }

  search(text: string) {
    const keyword = text.trim();
    if (!keyword) return;
    this.field.text = keyword;
    this.keyword = keyword;
    this.history = [keyword, ...this.history.filter((other) => other !== keyword)].slice(0, 10);
    preferences.set(historyKey, encodeJson(this.history));
    mallTracker.search(keyword, this.mallType ? { mallType: this.mallType } : {});
    this.products.reload();
  }

  forget() {
    mallTracker.click('清空搜索历史');
    this.history = [];
    preferences.remove(historyKey);
  }
}
