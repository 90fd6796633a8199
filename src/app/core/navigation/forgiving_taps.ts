import { nav } from './navigator';
import type { StackItem } from './stack_item';

const button = 'button, a, label';
/** Text fields handle a long press themselves. */
const field = 'input:not([type="radio"], [type="checkbox"]), textarea, [contenteditable]';
/**
 * Set on buttons that act at once and may appear under the finger, as 停止 does where 开始 was, or on what is around them.
 * The second tap of a double tap must not hit them.
 */
const deliberate = '[data-deliberate="true"]';

interface Tap {
  x: number;
  y: number;
  at: number;
  top?: StackItem;
  page?: StackItem;
  /** How the tapped button was at that time. */
  isDeliberate?: boolean;
  html?: string;
  box?: DOMRect;
}

let last: Tap = { x: 0, y: 0, at: Number.NEGATIVE_INFINITY };
let tapped: HTMLElement | null = null;

/** The button that was tapped last. `document.activeElement` won't do, as not every phone focuses a tapped button. */
export const lastTapped = () => tapped;

type Point = Pick<Tap, 'x' | 'y'>;
const isNear = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y) < 24;

/**
 * Whether a click is the second of a slow double tap, and would hit what the first one has brought under the finger: a
 * dialog, what lay under a dialog, the next row of a list, or a `deliberate` button. Elsewhere, both may be meant, as on
 * 返回 or a number pad.
 */
function isSecondOfTwo({ clientX: x, clientY: y, timeStamp, target }: MouseEvent) {
  const { top, page } = nav;
  if (!isNear({ x, y }, last) || timeStamp - last.at >= 600) return false;
  const now = (target as Element).closest<HTMLElement>(button);
  if (now?.closest(deliberate) && !(now === tapped && last.isDeliberate)) return true;
  if (page !== last.page) return false;
  // A tap on a dialog that follows another counts: the resident may quickly confirm a day and then its hour.
  if (top !== last.top) return !!top && !!last.top && (last.top.isOpen || top.id < last.top.id);
  if (!now || !tapped || now === tapped || !last.box) return false;
  if (tapped.isConnected) return !isNear(tapped.getBoundingClientRect(), last.box);
  // The next row has taken the place of the tapped one. If it has another height, another of its buttons is there.
  return last.isDeliberate || now.outerHTML === last.html;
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
      tapped = (event.target as Element).closest<HTMLElement>(button);
      last = {
        x,
        y,
        at,
        top: nav.top,
        page: nav.page,
        isDeliberate: !!tapped?.closest(deliberate),
        html: tapped?.outerHTML,
        box: tapped?.getBoundingClientRect(),
      };
    },
    { capture: true },
  );
  // Two taps both count if text was typed between them.
  addEventListener('input', ({ target }) => {
    if ((target as Element).matches(field)) last.at = Number.NEGATIVE_INFINITY;
  });

  // In web views, a long press asks for a context menu and no click follows. So one is sent when the finger lifts.
  addEventListener('contextmenu', (event) => {
    const target = event.target as Element;
    const pressed = target.closest(field) ? null : target.closest(button);
    // Web views before version 92 don't say what pressed.
    const { pointerType = 'touch' } = event as Partial<PointerEvent>;
    if (pointerType !== 'touch' || event.defaultPrevented || !pressed) return;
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
