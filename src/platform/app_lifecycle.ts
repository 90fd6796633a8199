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
 * Settles like `reply`, which comes from another app. Without a reply, resolves with undefined ten seconds after the
 * resident is back from there, or after `ms` if they have never left.
 */
export function replyWithin<T>(ms: number, reply: Promise<T>): Promise<T | undefined> {
  return new Promise((resolve, reject) => {
    let cancel = () => {};
    let wasAway = false;
    const count = (isHere: boolean) => {
      cancel();
      wasAway ||= !isHere;
      if (isHere) cancel = clock.after(wasAway ? 10_000 : ms, finish);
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
