/**
 * Android's web view shows a grey picture of its own until a film has loaded. Our policy blocks that, and before version
 * 131, the film then reports an error, though it plays. Real errors have a code, or come from `play_video.ts`.
 */
export function ignoreBlockedPosters() {
  const stop = (event: Event) => {
    const { isTrusted, target } = event;
    if (isTrusted && target instanceof HTMLVideoElement && !target.error) event.stopImmediatePropagation();
  };
  addEventListener('error', stop, { capture: true });
}
