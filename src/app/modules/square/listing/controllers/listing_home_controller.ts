import { makeAutoObservable } from 'mobx';
import { PagedList } from '@/app/core/utils/paged_list';
import { TextController } from '@/app/core/widgets/element/text_controller';
import type { Listing } from '@/app/data/models/listing';
import type { ListingKind } from '@/app/data/models/my_listing';
import { getListings } from '@/app/data/providers/listings';

/** The neighbours' listings of one kind, which can be searched by title. */
export class ListingHomeController {
  readonly typed = new TextController();
  readonly focus: { current: HTMLElement | null } = { current: null };
  readonly list: PagedList<Listing>;
  isOpen = false;
  /** What was searched for; empty for everything. */
  word = '';

  constructor(kind: ListingKind) {
    this.list = new PagedList((page, size) => getListings(kind, page, size, this.word), {
      idOf: ({ id }) => id,
    });
    makeAutoObservable(this, { focus: false }, { autoBind: true });
  }

  openSearch() {
    this.isOpen = true;
    requestAnimationFrame(() => this.focus.current?.focus());
  }

  submitSearch(text: string) {
    if (text.trim() === this.word) return;
    this.word = text.trim();
    this.list.reload();
  }

  cancelSearch() {
    this.isOpen = false;
    this.typed.clear();
    this.submitSearch('');
  }
}
