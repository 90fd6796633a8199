import { type DOMAttributes, useRef } from 'react';
import { clock } from '@/platform/clock';

/** The finger still has to go up: that must not tap what has opened under it. */
function ignoreNextClick() {
  const ignore = (event: Event) => event.stopPropagation();
  window.addEventListener('click', ignore, { capture: true, once: true });
  window.addEventListener('pointerdown', () => window.removeEventListener('click', ignore, true), {
    capture: true,
    once: true,
  });
}

/** For a button that does something else when a finger rests on it, or for anything that only answers to that. */
export function useHold(onTap?: () => void, onHold?: () => void): DOMAttributes<Element> {
  const timer = useRef<() => void>(undefined);
  const release = () => {
    timer.current?.();
    timer.current = undefined;
  };
  const hold = () => {
    if (!timer.current) return;
    release();
    ignoreNextClick();
    onHold?.();
  };
  return {
    onPointerDown() {
      if (onHold) timer.current = clock.after(500, hold);
    },
    onPointerUp: release,
    onPointerCancel: release,
    onPointerLeave: release,
    onContextMenu(event) {
      if (!onHold) return;
      event.preventDefault();
      // Android takes the finger away for this, a moment before the time is over.
      hold();
    },
    onClick: onTap,
  };
}
