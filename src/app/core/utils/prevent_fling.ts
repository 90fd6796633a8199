/**
 * A `ref` for a box that moves its content with the finger itself. Without this, Chromium takes a swipe there for a
 * fling, and the next tap only stops that instead of clicking, although nothing scrolls.
 */
export function preventFling(box: HTMLElement | null) {
  const keep = (event: TouchEvent) => event.cancelable && event.preventDefault();
  box?.addEventListener('touchmove', keep, { passive: false });
  return () => box?.removeEventListener('touchmove', keep);
}
