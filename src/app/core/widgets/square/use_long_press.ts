import { type PointerEvent, useRef } from 'react';
import { clock } from '@/platform/clock';

/** As long as phones take a finger that stays for more than a tap, and how far, in pixels, it may wander. */
const long = 500;
const slop = 10;

/** For an element on which a finger rests. The tap at its end doesn't count. */
export function useLongPress(run: () => void) {
  const press = useRef<{ x: number; y: number; cancel: () => void } | undefined>(undefined);
  const end = () => press.current?.cancel();
  return {
    onPointerDown({ clientX: x, clientY: y }: PointerEvent) {
      end();
      press.current = { x, y, cancel: clock.after(long, run) };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const { current: from } = press;
      if (from && Math.hypot(clientX - from.x, clientY - from.y) > slop) end();
    },
    onPointerUp: end,
    onPointerCancel: end,
    onContextMenu: (event: { preventDefault(): void }) => event.preventDefault(),
  };
}
