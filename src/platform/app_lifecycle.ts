/** Told when the resident leaves the app and when they come back, until the function that it answers is called. */
export function onForegroundChange(listener: (foreground: boolean) => void): () => void {
  const tell = () => listener(!document.hidden);
  globalThis.document?.addEventListener('visibilitychange', tell);
  return () => globalThis.document?.removeEventListener('visibilitychange', tell);
}

export const isInForeground = () => !globalThis.document?.hidden;
