import { clock } from './clock';

/** Calls `listener` whenever the resident leaves the app or comes back. Returns a function that stops this. */
export function onForegroundChange(listener: (foreground: boolean) => void): () => void {
  const tell = () => listener(!document.hidden);
  globalThis.document?.addEventListener('visibilitychange', tell);
  return () => globalThis.document?.removeEventListener('visibilitychange', tell);
}

export const isInForeground = () => !globalThis.document?.hidden;

/** Resolves at once if the app is in the foreground, or else when the resident comes back to it. */
export const untilForeground = () =>
  new Promise<void>((resolve) => {
    if (isInForeground()) return resolve();
    const stop = onForegroundChange(() => {
      stop();
      resolve();
    });
  });

/**
 * Settles like `reply`, or as undefined after `ms`. The reply comes from another app, where the resident may need longer:
 * the wait doesn't end before they have been back for ten seconds.
 */
export function replyWithin<T>(ms: number, reply: Promise<T>): Promise<T | undefined> {
  const end = clock.now() + ms;
  return new Promise((resolve, reject) => {
    let cancel = () => {};
    const count = (isHere: boolean) => {
      cancel();
      if (isHere) cancel = clock.after(Math.max(end - clock.now(), 10_000), finish);
    };
    const stop = onForegroundChange(count);
    const finish = () => {
      cancel();
      stop();
      resolve(undefined);
    };
    count(isInForeground());
    reply.then(resolve, reject).finally(finish);
  });
}
