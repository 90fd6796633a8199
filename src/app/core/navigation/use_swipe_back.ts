import { type RefObject, useEffect } from 'react';
import { Entry } from './entry';
import { nav } from './navigator';
import { animate, pageBelow, parallax } from './transitions';

const edge = 24;

/**
 * The swipe from the left edge: the page follows the finger and closes when let go past a third or in a flick.
 * Touch events, because only a refused first `touchmove` keeps a scrolling list under the finger still.
 */
export function useSwipeBack(root: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const area = root.current;
    if (!area) return;
    let start: { x: number; y: number; at: number } | undefined;
    let page: HTMLElement | undefined;
    let moved = 0;

    const shift = (x: number) => {
      if (!page) return;
      moved = Math.max(0, x) / area.clientWidth;
      page.style.transform = `translateX(${moved * 100}%)`;
      const below = pageBelow(page);
      if (below) below.style.transform = `translateX(${parallax * (1 - moved) * 100}%)`;
    };

    const down = (event: TouchEvent) => {
      // A second finger changes nothing about a page that already follows the first.
      if (page?.isConnected) return;
      page = undefined;
      const touch = event.touches[0];
      const x = touch ? touch.clientX - area.getBoundingClientRect().left : edge;
      start = undefined;
      const free = nav.top instanceof Entry && nav.top.phase === 'settled' && nav.canClose(nav.top);
      if (touch && event.touches.length === 1 && x < edge && free) {
        start = { x: touch.clientX, y: touch.clientY, at: event.timeStamp };
      }
    };

    const move = (event: TouchEvent) => {
      const touch = event.touches[0];
      if (!start || !touch) return;
      const x = touch.clientX - start.x;
      if (!page) {
        if (x <= Math.abs(touch.clientY - start.y)) {
          start = undefined;
          return;
        }
        page = area.querySelector<HTMLElement>(`[data-item="${nav.top?.id}"]`) ?? undefined;
        // A covered page is not drawn; it has to be while the one above it is pulled aside.
        pageBelow(page as HTMLElement)?.setAttribute('data-peeking', '');
      }
      event.preventDefault();
      shift(x);
    };

    const up = async (event: TouchEvent) => {
      if (!start || !page) return;
      const pulled = page;
      const below = pageBelow(pulled);
      const flick = moved / Math.max(1, event.timeStamp - start.at) > 0.0008;
      page = start = undefined;
      const item = nav.top;
      // Something else may have opened meanwhile; that stays.
      const isOnTop = pulled.dataset.item === String(item?.id);
      const goes = event.type === 'touchend' && isOnTop && (moved > 0.33 || (flick && moved > 0.05));
      if (goes && !item?.onBack) {
        nav.back();
      } else {
        const spring = (element: HTMLElement | null) =>
          element &&
          animate(element, [{ transform: element.style.transform }, { transform: 'translateX(0)' }], 200);
        const motion = await spring(pulled);
        pulled.style.transform = '';
        if (below) below.style.transform = '';
        motion?.cancel();
        if (goes) nav.back();
      }
      below?.removeAttribute('data-peeking');
    };

    area.addEventListener('touchstart', down, { passive: true });
    area.addEventListener('touchmove', move, { passive: false });
    area.addEventListener('touchend', up);
    area.addEventListener('touchcancel', up);
    return () => {
      area.removeEventListener('touchstart', down);
      area.removeEventListener('touchmove', move);
      area.removeEventListener('touchend', up);
      area.removeEventListener('touchcancel', up);
    };
  }, [root]);
}
