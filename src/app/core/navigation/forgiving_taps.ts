import { nav, Overlay } from './navigator';
import type { StackItem } from './stack_item';

const button = 'button, a, label';
/** Text fields handle a long press themselves. */
const field = 'input:not([type="radio"], [type="checkbox"]), textarea, [contenteditable]';

interface Tap {
  x: number;
  y: number;
  at: number;
  top?: StackItem;
  page?: StackItem;
}

let last: Tap = { x: 0, y: 0, at: Number.NEGATIVE_INFINITY };
let tapped: HTMLElement | null = null;

/** The button that was tapped last. `document.activeElement` won't do, as not every phone focuses a tapped button. */
export const lastTapped = () => tapped;

/** Whether a click is the second of a slow double tap, and would hit the dialog that the first one opened. */
function isSecondOfTwo({ clientX, clientY, timeStamp }: MouseEvent) {
  const { top, page } = nav;
  const isNear = Math.hypot(clientX - last.x, clientY - last.y) < 24 && timeStamp - last.at < 600;
  return isNear && top instanceof Overlay && top !== last.top && last.top?.isOpen && page === last.page;
}

/** Makes long presses and double taps work like a single short tap, for older residents. */
export function forgiveTaps() {
  addEventListener(
    'click',
    (event) => {
      // Clicks by keyboard and screen reader have a `detail` of 0. They are never accidental.
      if (event.detail > 0 && isSecondOfTwo(event)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        return;
      }
      const { clientX: x, clientY: y, timeStamp: at } = event;
      last = { x, y, at, top: nav.top, page: nav.page };
      tapped = (event.target as Element).closest<HTMLElement>(button);
    },
    { capture: true },
  );

  // In web views, a long press asks for a context menu and no click follows. So one is sent when the finger lifts.
  addEventListener('contextmenu', (event) => {
    const target = event.target as Element;
    const pressed = target.closest(field) ? null : target.closest(button);
    const isByTouch = (event as PointerEvent).pointerType === 'touch';
    if (!isByTouch || event.defaultPrevented || !pressed) return;
    event.preventDefault();
    const lifted = new AbortController();
    const lift = ({ changedTouches: [finger] }: TouchEvent) => {
      lifted.abort();
      if (!finger) return;
      const { clientX, clientY } = finger;
      const under = document.elementFromPoint(clientX, clientY);
      if (!under || !pressed.contains(under)) return;
      under.dispatchEvent(
        new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX, clientY }),
      );
    };
    const { signal } = lifted;
    addEventListener('touchend', lift, { signal });
    addEventListener('touchcancel', () => lifted.abort(), { signal });
  });
}
