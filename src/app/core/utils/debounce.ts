import { clock } from '@/platform/clock';

/** Runs the last of a burst of calls, `delay` ms after it. */
export class Debounce {
  private cancelTimer?: () => void;

  constructor(private readonly delay: number) {}

  call(action: () => void) {
    this.cancel();
    this.cancelTimer = clock.after(this.delay, action);
  }

  cancel() {
    this.cancelTimer?.();
  }
}

/** Runs the first call at once and ignores others for a second; returns whether the call ran. */
export class LeadingDebounce {
  private locked = false;
  private cancelTimer?: () => void;

  call(action: () => void): boolean {
    if (this.locked) return false;
    this.locked = true;
    this.cancelTimer = clock.after(1000, () => {
      this.locked = false;
    });
    action();
    return true;
  }

  cancel() {
    this.cancelTimer?.();
    this.locked = false;
  }
}
