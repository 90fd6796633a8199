import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { PagedList } from '@/app/core/utils/paged_list';
import { TextController } from '@/app/core/widgets/element/text_controller';
import type { MallProduct } from '@/app/data/models/mall_product';
import { getLocalMallProducts } from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { SearchHistory } from '@/app/data/services/search_history';
import { withTimeout } from '@/platform/clock';
import { mallTracker } from '../local_mall_behavior_tracker';

export class MallSearchController implements Controller {
  readonly field = new TextController();
  /** What is being searched; empty until the first search. */
  keyword = '';
  readonly history = new SearchHistory('local_mall_search_history', 10);
  readonly products: PagedList<MallProduct>;

  private readonly mallType: string;

  constructor(private readonly entry: Entry<'/mall/search'>) {
    const mallType = String(entry.args?.mallType ?? '');
    this.mallType = mallType;
    this.products = new PagedList((page) => {
      const place = AppLocationService.to.currentLocation;
      return withTimeout(12_000, getLocalMallProducts({ page, mallType, content: this.keyword, place }));
    });
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Searches only now, because the search is reported for the page that is in view. */
  onReady() {
    this.searchMallProducts(String(this.entry.args?.keyword ?? ''));
  }

  searchMallProducts(text: string) {
    const keyword = text.trim();
    if (!keyword) return;
    this.field.text = keyword;
    this.keyword = keyword;
    this.history.add(keyword);
    mallTracker.recordSearch(keyword, this.mallType ? { mallType: this.mallType } : {});
    this.products.reload();
  }

  clearSearchHistories() {
    mallTracker.recordClick('清空搜索历史');
    this.history.clear();
  }
}
