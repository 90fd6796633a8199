import { type RefObject, useEffect } from 'react';
import { Entry } from './entry';
import { nav } from './navigator';
import { onPull } from './on_pull';
import { animate, pageBelow, parallax } from './transitions';

/** How close to the left edge a swipe back has to begin, in pixels. */
const edge = 24;

/** Whether a touch may become a swipe back. Pages and pictures that are swiped themselves leave it alone. */
export const mayGoBack = (event: MouseEvent | TouchEvent): boolean =>
  'touches' in event && (event.touches[0]?.clientX ?? 0) < edge && nav.pages.length > 1;

/**
 * The swipe from the left edge, which goes back. The page follows the finger; a pull by more than a third of the width,
 * or a flick, closes it.
 */
export function useSwipeBack(root: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const area = root.current;
    if (!area) return;
    let page: HTMLElement | null = null;

    return onPull(area, 'x', {
      accepts(touch) {
        const { top } = nav;
        const isFree = top instanceof Entry && top.phase === 'settled' && nav.canClose(top);
        return isFree && touch.clientX - area.getBoundingClientRect().left < edge;
      },
      start() {
        page = area.querySelector<HTMLElement>(`[data-item="${nav.top?.id}"]`);
        // Covered pages aren't rendered. `data-peeking` shows the one underneath while this one is pulled aside.
        if (page) pageBelow(page)?.setAttribute('data-peeking', '');
        return page !== null;
      },
      move(distance) {
        if (!page) return;
        const part = distance / area.clientWidth;
        page.style.transform = `translateX(${part * 100}%)`;
        const below = pageBelow(page);
        if (below) below.style.transform = `translateX(${parallax * (1 - part) * 100}%)`;
      },
      end(distance, flick) {
        const part = distance / area.clientWidth;
        const isFar = flick > 0 ? part > 0.05 : flick === 0 && part > 0.33;
        if (page) release(page, isFar);
      },
    });
  }, [root]);
}

/** Ends a swipe: goes back if it `isFar` enough, or moves the pages back to their places. */
async function release(page: HTMLElement, isFar: boolean) {
  const below = pageBelow(page);
  const item = nav.top;
  // Another page may have opened during the swipe, and must stay open.
  const goesBack = isFar && page.dataset.item === String(item?.id);
  // A page with `onBack` may stay open. It returns to its place first.
  if (!goesBack || item?.onBack) await Promise.all([springBack(page), below && springBack(below)]);
  if (goesBack) nav.back();
  below?.removeAttribute('data-peeking');
}

/** Moves an element back to its place after a swipe or pull that didn't close it. */
export async function springBack(element: HTMLElement) {
  const motion = await animate(element, [{ transform: element.style.transform }, { transform: 'none' }], 200);
  element.style.transform = '';
  motion?.cancel();
}
