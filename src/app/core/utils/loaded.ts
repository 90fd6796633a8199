import { makeAutoObservable, observableRef, when } from 'mobx';
import { Failure, loadFailure } from './failure';

/**
 * One record, or anything else that a page fetches whole; `LoadedView` draws it. It keeps the last good value while a
 * newer one is on the way or fails, and only believes the newest request.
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

  /** Somebody has asked for it. */
  get isOpened() {
    return this.value !== undefined || this.isLoading || this.error !== '';
  }

  /** Fetches it, unless it is there or on its way. */
  async open(): Promise<void> {
    if (this.value === undefined && !this.isLoading) await this.refresh();
  }

  /** The value, for what can't be fetched without it; fails with the reason when it isn't to be had. */
  async need(): Promise<T> {
    await this.open();
    // Somebody else may have asked for it first.
    await when(() => this.value !== undefined || !this.isLoading);
    if (this.value === undefined) throw new Failure(this.error);
    return this.value;
  }

  /** The value as it is now; the last good one when that isn't to be had. */
  async renew(): Promise<T | undefined> {
    await this.refresh();
    return this.value;
  }

  /** Starts over with nothing, as after a change of what the page is about. */
  reload(): Promise<void> {
    this.value = undefined;
    return this.refresh();
  }

  /** Fetches it anew and shows the old value until then; done when nothing newer is on its way either. */
  async refresh(): Promise<void> {
    const request = ++this.#request;
    this.isLoading = true;
    this.error = '';
    try {
      const value = await this.fetch();
      if (request === this.#request) this.value = value;
    } catch (error) {
      if (request === this.#request) this.error = loadFailure(error);
    } finally {
      if (request === this.#request) this.isLoading = false;
    }
    await when(() => !this.isLoading);
  }
}
