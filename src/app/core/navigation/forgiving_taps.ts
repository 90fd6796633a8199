import { nav, Overlay } from './navigator';
import type { StackItem } from './stack_item';

const button = 'button, a, label';
/** They have their own way with a finger that rests on them. */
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

/** The button that was tapped last. Not every phone gives it the focus. */
export const lastTapped = () => tapped;

/** The second tap of a slow double tap hits what the first one opened. */
function isSecondOfTwo({ clientX, clientY, timeStamp }: MouseEvent) {
  const { top, page } = nav;
  const isNear = Math.hypot(clientX - last.x, clientY - last.y) < 24 && timeStamp - last.at < 600;
  return isNear && top instanceof Overlay && top !== last.top && last.top?.isOpen && page === last.page;
}

/** Old fingers press long and tap twice; both do what a short tap does. */
export function forgiveTaps() {
  addEventListener(
    'click',
    (event) => {
      // The keyboard and screen readers press what they mean.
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

  // For web views a long press asks for a menu, and no click follows.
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
