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

/** For a button that does something else when a finger rests on it. */
export function useHold(onTap: () => void, onHold?: () => void): DOMAttributes<Element> {
  const cancel = useRef(() => {});
  const release = () => cancel.current();
  return {
    onPointerDown() {
      if (!onHold) return;
      cancel.current = clock.after(500, () => {
        ignoreNextClick();
        onHold();
      });
    },
    onPointerUp: release,
    onPointerCancel: release,
    onPointerLeave: release,
    onContextMenu: (event) => event.preventDefault(),
    onClick: onTap,
  };
}
