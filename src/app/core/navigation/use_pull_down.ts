import { type RefObject, useEffect } from 'react';
import { nav, type Overlay } from './navigator';
import { onPull } from './on_pull';
import { springBack } from './use_swipe_back';

/** Lets a finger pull a sheet down. A pull by more than a quarter of its height, or a flick, closes it. */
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

/** Whether the pull belongs to a list under the finger: one that can scroll up, or that a pull refreshes. */
function isTaken(target: Element, panel: Element): boolean {
  for (let box: Element | null = target; box && box !== panel; box = box.parentElement) {
    if (box.scrollTop > 0 || box.hasAttribute('data-refreshes')) return true;
  }
  return false;
}
