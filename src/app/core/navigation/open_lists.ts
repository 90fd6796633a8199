import { nav } from './navigator';
import { onReturn } from './on_return';
import type { StackItem } from './stack_item';

/** Refreshes what open pages show of records that change on other pages. */
export class OpenLists {
  readonly #open = new Set<() => Promise<unknown>>();

  /** Calls `refresh` after every change until `page` closes. */
  follow = (page: StackItem, refresh: () => Promise<unknown>) => {
    this.#open.add(refresh);
    page.result.finally(() => this.#open.delete(refresh));
  };

  /** Call this after a change. Never rejects: each `refresh` shows its own failure. */
  refreshActiveLists = () => Promise.allSettled([...this.#open].map((refresh) => refresh()));
}

/** The resident's orders: what they have bought and sold. */
export const orderLists = new OpenLists();

/**
 * Keeps the orders on a page up to date. They change on the pages above it, while the app is in the background, and
 * when a payment ends after its page was left.
 */
export function followOrders(page: StackItem, refresh: () => Promise<unknown>) {
  onReturn(page, refresh);
  orderLists.follow(page, refresh);
}

/** Refreshes the open lists of orders if the resident leaves the order's page before `change` has ended. */
export async function refreshOrdersIfLeft<T>(change: Promise<T>): Promise<T> {
  const { page } = nav;
  try {
    return await change;
  } finally {
    if (page?.isOpen === false) orderLists.refreshActiveLists();
  }
}

/** The resident's bills from the property manager. */
export const billLists = new OpenLists();

/** The things, homes and jobs that neighbours offer. */
export const listingLists = new OpenLists();
