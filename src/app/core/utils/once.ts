import { action, observable, runInAction } from 'mobx';
import { handleError } from '@/app/core/handle_error';
import { toast } from '@/app/core/widgets/toast';
import { Failure, noticeText } from './failure';

/** An action that starts with a tap. Resolves to its result, or to undefined when it failed or was ignored. */
export interface Once<Args extends unknown[], Result> {
  (...args: Args): Promise<Result | undefined>;
  /** True from the first tap to the outcome. Observable: `PrimaryBtn` shows its spinner by itself. */
  readonly isRunning: boolean;
}

/** Shows why something failed. Shows nothing after a sign-out, which the resident knows already. */
export function showFailure(error: unknown, tell: (reason: string) => void = toast) {
  const isMeant = error instanceof Failure || typeof error === 'string';
  if (!isMeant) handleError(error);
  const reason = isMeant ? noticeText(error) : '操作失败，请重试';
  if (reason) tell(reason);
}

/**
 * Makes an action that runs only once at a time: further taps are ignored until the first has its outcome, including
 * dialogs and other apps. A failure is shown as a toast, or passed to `tell`.
 *
 *   save = once(async () => { await saveAddress(this.address); this.entry.close(true); });
 */
export function once<Args extends unknown[], Result>(
  run: (...args: Args) => Promise<Result>,
  tell?: (reason: string) => void,
): Once<Args, Result> {
  const running = observable.box(false);
  // An action whose `bind` returns itself. Otherwise `makeAutoObservable` would replace it and lose `isRunning`.
  const start = action(async (...args: Args) => {
    if (running.get()) return undefined;
    running.set(true);
    try {
      return await run(...args);
    } catch (error) {
      showFailure(error, tell);
      return undefined;
    } finally {
      runInAction(() => running.set(false));
    }
  });
  start.bind = () => start;
  return Object.defineProperty(start, 'isRunning', { get: () => running.get() }) as typeof start &
    Once<Args, Result>;
}
