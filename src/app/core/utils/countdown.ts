import { makeAutoObservable } from 'mobx';
import { clock } from '@/platform/clock';

/** Counts seconds down by the phone's clock, so that `left` is right again after the phone has slept. */
export class Countdown {
  /** Whole seconds; 0 when nothing runs. */
  left = 0;
  #cancel = () => {};

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** Starts over. `onEnd` is called when nothing is left, but not after `stop`. */
  start(seconds: number, onEnd = () => {}) {
    this.stop();
    const end = clock.now() + seconds * 1000;
    const tick = () => {
      const rest = Math.max(0, end - clock.now());
      this.left = Math.ceil(rest / 1000);
      if (rest > 0) this.#cancel = clock.after(rest % 1000 || 1000, tick);
      else onEnd();
    };
    tick();
  }

  /** Has to be called when the page closes. */
  stop() {
    this.#cancel();
    this.left = 0;
  }
}

const pad = (value: number) => String(value).padStart(2, '0');

/** "01:05:09"; from a day on, the hours go on beyond 24. */
export const clockText = (seconds: number) =>
  [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60].map(pad).join(':');
