import { type DOMAttributes, useRef } from 'react';
import { clock } from '@/platform/clock';

/** For a button that does something else when a finger rests on it. */
export function useHold(onTap: () => void, onHold?: () => void): DOMAttributes<Element> {
  const isHeld = useRef(false);
  const cancel = useRef(() => {});
  const release = () => cancel.current();
  return {
    onPointerDown() {
      isHeld.current = false;
      if (!onHold) return;
      cancel.current = clock.after(500, () => {
        isHeld.current = true;
        onHold();
      });
    },
    onPointerUp: release,
    onPointerCancel: release,
    onPointerLeave: release,
    onContextMenu: (event) => event.preventDefault(),
    onClick: () => isHeld.current || onTap(),
  };
}
