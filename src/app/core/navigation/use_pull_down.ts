import { type RefObject, useEffect } from 'react';
import { nav, type Overlay } from './navigator';
import { onPull } from './on_pull';
import { springBack } from './use_swipe_back';

/** A sheet follows a finger that pulls it down, and closes when let go past a quarter or in a flick. */
export function usePullDown(frame: RefObject<HTMLElement | null>, overlay: Overlay) {
  useEffect(() => {
    const panel = frame.current?.querySelector<HTMLElement>('[data-sheet]');
    if (!panel || !overlay.pullable) return;
    return onPull(panel, 'y', {
      accepts: () => overlay.phase === 'settled' && nav.top === overlay,
      start: (target) => !isTaken(target, panel),
      move(distance) {
        panel.style.transform = `translateY(${distance}px)`;
      },
      async end(distance, flick) {
        const goes = flick > 0 ? distance > 24 : flick === 0 && distance > panel.clientHeight / 4;
        if (goes) nav.dismiss(overlay);
        else await springBack(panel);
      },
    });
  }, [frame, overlay]);
}

/** Whether the pull belongs to a list below the finger: it has something above, or a pull fetches it anew. */
function isTaken(target: Element, panel: Element): boolean {
  for (let box: Element | null = target; box && box !== panel; box = box.parentElement) {
    if (box.scrollTop > 0 || box.hasAttribute('data-refreshes')) return true;
  }
  return false;
}
