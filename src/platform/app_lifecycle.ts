/** Told when the resident leaves the app and when they come back. */
export function onForegroundChange(listener: (foreground: boolean) => void) {
  globalThis.document?.addEventListener('visibilitychange', () => listener(!document.hidden));
}

export const isInForeground = () => !globalThis.document?.hidden;
