import { makeAutoObservable, observable, reaction } from 'mobx';
import { clock } from '@/platform/clock';
import { keepAwake } from '@/platform/keep_awake';

/** The state of the loading veil, which requests and other work can show, and `MyApp` draws over every page. */
class LoadingUtils {
  /** The running waits, and whether each still blocks taps. */
  private readonly waits = observable.map<object, boolean>();

  constructor() {
    makeAutoObservable(this);
  }

  get isLoading() {
    return this.waits.size > 0;
  }

  /** Whether the veil blocks taps. Each wait does so for 20 seconds at most, as a silent network can take minutes. */
  get isHolding() {
    return [...this.waits.values()].includes(true);
  }

  /** Shows the veil. Returns a function that ends this wait. */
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

// The server may take a minute, as to assess a photo. An iPhone that locks itself would break the request off.
reaction(() => loadingUtils.isLoading, keepAwake);
