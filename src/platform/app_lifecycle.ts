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
