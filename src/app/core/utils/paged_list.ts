import { makeAutoObservable, observableRef } from 'mobx';
import { reasonText } from './failure';

export interface PageOfRows<T> {
  rows: T[];
  /** The number of all items, where the server tells. */
  total?: number;
}

interface PagedListOptions {
  size?: number;
  /** What ends the list: a page that isn't full, or having `total` items, whichever comes first. */
  end?: 'shortPage' | 'total';
  /** The text of a failure, for screens that word it their own way. */
  describe?: (error: unknown) => string;
}

/**
 * A list that comes page by page. It shows what it has while more is on the way, keeps it when that fails, and only
 * believes the newest request: what an earlier filter, tab or keyword still answers is dropped.
 */
export class PagedList<T> {
  items: T[] = [];
  isLoading = false;
  error = '';
  hasMore = true;

  private page = 0;
  private request = 0;

  constructor(
    private readonly fetch: (page: number, size: number) => Promise<PageOfRows<T>>,
    private readonly options: PagedListOptions = {},
  ) {
    makeAutoObservable<this, 'fetch' | 'options' | 'request'>(
      this,
      { items: observableRef, fetch: false, options: false, request: false },
      { autoBind: true },
    );
  }

  /** Nothing to show yet: the first page is on its way. */
  get isFirstLoad() {
    return this.isLoading && this.items.length === 0;
  }

  /** A first page has come, so that an empty list really is one. */
  get isLoaded() {
    return this.page > 0;
  }

  get isEmpty() {
    return !this.isLoading && !this.error && this.items.length === 0;
  }

  /** Starts over with nothing, as after a change of filter. */
  reload(): Promise<void> {
    this.items = [];
    return this.refresh();
  }

  /** Fetches the first page anew and shows the old rows until it is there. */
  refresh(): Promise<void> {
    this.hasMore = true;
    return this.load(1);
  }

  /** The next page; also the retry after a failure. */
  async loadMore(): Promise<void> {
    if (!this.isLoading && this.hasMore) await this.load(this.page + 1);
  }

  private async load(page: number) {
    const { size = 10, end = 'total', describe = reasonText } = this.options;
    const request = ++this.request;
    this.isLoading = true;
    this.error = '';
    try {
      const { rows, total = 0 } = await this.fetch(page, size);
      if (request !== this.request) return;
      this.items = page === 1 ? rows : [...this.items, ...rows];
      this.page = page;
      this.hasMore = rows.length >= size && !(end === 'total' && total > 0 && this.items.length >= total);
    } catch (error) {
      if (request === this.request) this.error = describe(error) || '加载失败';
    } finally {
      if (request === this.request) this.isLoading = false;
    }
  }
}
