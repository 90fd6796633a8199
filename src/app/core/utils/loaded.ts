import { makeAutoObservable, observableRef, when } from 'mobx';
import { Failure, loadFailureText } from './failure';

/**
 * One record, or anything else that a page loads as a whole; `LoadedView` draws it. The last good value stays while a
 * newer one is loading or fails to load, and only the latest request counts.
 *
 *   bill = new Loaded(() => getBill(this.id));
 */
export class Loaded<T> {
  /** Can be assigned, as after a change that the server has confirmed. */
  value?: T = undefined;
  isLoading = false;
  error = '';
  #request = 0;

  constructor(private readonly fetch: () => Promise<T>) {
    makeAutoObservable<this, 'fetch'>(this, { value: observableRef, fetch: false }, { autoBind: true });
  }

  /** Whether it has been requested yet. */
  get isOpened() {
    return this.value !== undefined || this.isLoading || this.error !== '';
  }

  /** Loads the value unless it is loaded or loading. */
  async open(): Promise<void> {
    if (this.value === undefined && !this.isLoading) await this.refresh();
  }

  /** Resolves to the value, which is loaded if necessary. Throws the reason when that fails. */
  async getOrLoad(): Promise<T> {
    await this.open();
    // `open` doesn't wait for a request that was already running.
    await when(() => this.value !== undefined || !this.isLoading);
    if (this.value === undefined) throw new Failure(this.error);
    return this.value;
  }

  /** Loads the value again and resolves to it, or to the last good one if that fails. */
  async renew(): Promise<T | undefined> {
    await this.refresh();
    return this.value;
  }

  /** Clears the value and loads it again, such as when the page turns to another record. */
  reload(): Promise<void> {
    this.value = undefined;
    return this.refresh();
  }

  /** Loads the value again and keeps the old one until then. Resolves when no newer request is running either. */
  async refresh(): Promise<void> {
    const request = ++this.#request;
    this.isLoading = true;
    this.error = '';
    try {
      const value = await this.fetch();
      if (request === this.#request) this.value = value;
    } catch (error) {
      if (request === this.#request) this.error = loadFailureText(error);
    } finally {
      if (request === this.#request) this.isLoading = false;
    }
    await when(() => !this.isLoading);
  }
}
