import { makeAutoObservable } from 'mobx';
import { clock } from '@/platform/clock';

/** The app-wide "please wait": raised by requests that ask for it, drawn over every page by the app root. */
class LoadingUtils {
  private pending = 0;
  private isLate = false;
  #stop = () => {};

  constructor() {
    makeAutoObservable(this);
  }

  get isLoading() {
    return this.pending > 0;
  }

  /** Keeps residents where they are. A silent network takes minutes: after a while they can go on, or back. */
  get isHolding() {
    return this.isLoading && !this.isLate;
  }

  show() {
    this.pending += 1;
    if (this.pending > 1) return;
    this.isLate = false;
    this.#stop = clock.after(20_000, () => {
      this.isLate = true;
    });
  }

  hide() {
    if (this.pending > 0) this.pending -= 1;
    if (this.pending === 0) this.#stop();
  }
}

export const loadingUtils = new LoadingUtils();
