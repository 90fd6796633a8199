import { type PointerEvent, type SyntheticEvent, useRef } from 'react';
import { clock } from '@/platform/clock';

/** As long as phones take a finger that stays for more than a tap, and how far, in pixels, it may wander. */
const long = 500;
const slop = 10;

/** For an element on which a finger rests. */
export function useLongPress(run: () => void) {
  const press = useRef<{ x: number; y: number; cancel: () => void }>(undefined);
  const end = () => {
    press.current?.cancel();
    press.current = undefined;
  };
  const reached = () => {
    if (!press.current) return;
    end();
    ignoreNextClick();
    run();
  };
  return {
    onPointerDown({ clientX: x, clientY: y }: PointerEvent) {
      end();
      press.current = { x, y, cancel: clock.after(long, reached) };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const { current: from } = press;
      if (from && Math.hypot(clientX - from.x, clientY - from.y) > slop) end();
    },
    onPointerUp: end,
    onPointerCancel: end,
    // Android takes the finger away for its own menu, a moment before the time is over.
    onContextMenu(event: SyntheticEvent) {
      event.preventDefault();
      reached();
    },
  };
}

/** The finger still has to leave; that must not count as a tap on what has opened under it. */
function ignoreNextClick() {
  const ignore = (event: Event) => event.stopPropagation();
  addEventListener('click', ignore, { capture: true, once: true });
  addEventListener('pointerdown', () => removeEventListener('click', ignore, true), {
    capture: true,
    once: true,
  });
}
