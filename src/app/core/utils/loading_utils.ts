import { makeAutoObservable, observable } from 'mobx';
import { clock } from '@/platform/clock';

/** The app-wide "please wait": raised by requests that ask for it, drawn over every page by the app root. */
class LoadingUtils {
  /** Each that is waited for, and whether it still keeps residents where they are. */
  private readonly waits = observable.map<object, boolean>();

  constructor() {
    makeAutoObservable(this);
  }

  get isLoading() {
    return this.waits.size > 0;
  }

  /** Keeps residents where they are. A silent network takes minutes: after a while they can go on, or back. */
  get isHolding() {
    return [...this.waits.values()].includes(true);
  }

  /** Answers what ends it. */
  show() {
    const wait = {};
    this.waits.set(wait, true);
    const stop = clock.after(20_000, () => this.waits.set(wait, false));
    return () => {
      stop();
      this.waits.delete(wait);
    };
  }
}

export const loadingUtils = new LoadingUtils();
