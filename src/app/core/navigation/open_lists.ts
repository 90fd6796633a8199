import { nav } from './navigator';
import { onReturn } from './on_return';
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

/** The resident's orders: what they have bought and sold. */
export const openOrders = new OpenLists();

/**
 * For a page that shows some: they are paid and changed on the pages above it, by others while the app is away, and some
 * payments end after their page was left.
 */
export function followOrders(page: StackItem, refresh: () => Promise<unknown>) {
  onReturn(page, refresh);
  openOrders.follow(page, refresh);
}

/** Whoever leaves an order's page during a change sees in the lists what became of it. */
export async function seenInLists<T>(change: Promise<T>): Promise<T> {
  const { page } = nav;
  try {
    return await change;
  } finally {
    if (page?.isOpen === false) openOrders.refreshActiveLists();
  }
}

/** Their bills from the property manager. */
export const openBills = new OpenLists();
