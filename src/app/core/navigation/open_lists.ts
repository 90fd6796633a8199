import type { StackItem } from './stack_item';

/** What open pages show of records that change on other pages. */
export class OpenLists {
  readonly #open = new Set<() => Promise<unknown>>();

  /** As long as the page is there. */
  follow = (page: StackItem, refresh: () => Promise<unknown>) => {
    this.#open.add(refresh);
    page.result.finally(() => this.#open.delete(refresh));
  };

  /** All load anew, and tell of their failures themselves. */
  refreshActiveLists = () => Promise.allSettled([...this.#open].map((refresh) => refresh()));
}

/** The resident's orders. */
export const openOrders = new OpenLists();
/** Their bills from the property manager. */
export const openBills = new OpenLists();
