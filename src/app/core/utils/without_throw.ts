/**
 * For a box whose content follows the finger by itself, as `ref`: Chromium takes a swipe there for a throw, and lets the
 * next tap only stop it, though nothing scrolls.
 */
export function withoutThrow(box: HTMLElement | null) {
  const keep = (event: TouchEvent) => event.cancelable && event.preventDefault();
  box?.addEventListener('touchmove', keep, { passive: false });
  return () => box?.removeEventListener('touchmove', keep);
}
