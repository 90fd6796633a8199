import { action, observable, runInAction } from 'mobx';
import { handleError } from '@/app/core/handle_error';
import { toast } from '@/app/core/widgets/toast';
import { Failure, noticeText } from './failure';

/** An action that residents start with a tap. Completes with what it answers; with nothing when it failed or was ignored. */
export interface Once<Args extends unknown[], Result> {
  (...args: Args): Promise<Result | undefined>;
  /** From the first tap to the outcome. Observable: `PrimaryBtn` shows its spinner by itself. */
  readonly isRunning: boolean;
}

/** Says why something did not work. Whoever was signed out has been told already. */
export function tellFailure(error: unknown, tell: (reason: string) => void = toast) {
  const isMeant = error instanceof Failure || typeof error === 'string';
  if (!isMeant) handleError(error);
  const reason = isMeant ? noticeText(error) : '操作失败，请重试';
  if (reason) tell(reason);
}

/**
 * Runs one at a time: further taps are ignored until the first has its outcome, dialogs and outside apps included.
 * The reason of a failure is shown as a toast, or handed to `tell`.
 *
 *   save = once(async () => { await saveAddress(this.address); this.entry.close(true); });
 */
export function once<Args extends unknown[], Result>(
  run: (...args: Args) => Promise<Result>,
  tell?: (reason: string) => void,
): Once<Args, Result> {
  const running = observable.box(false);
  // An action, and its own bound form, so that `makeAutoObservable` leaves it as it is.
  const start = action(async (...args: Args) => {
    if (running.get()) return undefined;
    running.set(true);
    try {
      return await run(...args);
    } catch (error) {
      tellFailure(error, tell);
      return undefined;
    } finally {
      runInAction(() => running.set(false));
    }
  });
  start.bind = () => start;
  return Object.defineProperty(start, 'isRunning', { get: () => running.get() }) as typeof start &
    Once<Args, Result>;
}
