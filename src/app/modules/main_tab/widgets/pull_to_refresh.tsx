import { type RefObject, useEffect, useRef, useState } from 'react';
import { wait } from '@/platform/clock';
import css from './pull_to_refresh.module.css';

/** How far, in pixels, the disc has to come down, and how long it turns at least so that it doesn't just flash. */
const enough = 64;
const shortestTurn = 500;

interface Props {
  scroller: RefObject<HTMLElement | null>;
  onRefresh: () => Promise<void>;
}

/** Lies over a scrolling list: a pull at its top brings down a disc that turns until `onRefresh` has completed. */
export function PullToRefresh({ scroller, onRefresh }: Props) {
  const disc = useRef<HTMLDivElement>(null);
  const [isRefreshing, setRefreshing] = useState(false);

  useEffect(() => {
    const area = scroller.current;
    if (!area || isRefreshing) return;
    let start: { x: number; y: number } | undefined;
    let pulled = 0;

    const show = (distance: number) => {
      pulled = distance;
      disc.current?.style.setProperty('--pulled', String(Math.min(1, distance / enough)));
    };
    const down = ({ touches: [touch], touches }: TouchEvent) => {
      start =
        touch && touches.length === 1 && area.scrollTop <= 0
          ? { x: touch.clientX, y: touch.clientY }
          : undefined;
    };
    const move = (event: TouchEvent) => {
      const touch = event.touches[0];
      if (!start || !touch) return;
      const y = touch.clientY - start.y;
      const isPull = pulled > 0 || y > Math.abs(touch.clientX - start.x);
      // Once the list scrolls, the browser keeps the gesture.
      if (!isPull || !event.cancelable || area.scrollTop > 0) {
        start = undefined;
        show(0);
        return;
      }
      event.preventDefault();
      show(Math.max(0, y) / 2);
    };
    const up = async () => {
      if (pulled >= enough) {
        setRefreshing(true);
        await Promise.all([onRefresh(), wait(shortestTurn)]);
        setRefreshing(false);
      }
      start = undefined;
      show(0);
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
  }, [scroller, onRefresh, isRefreshing]);

  return (
    <div ref={disc} className={css.disc} data-turning={isRefreshing || undefined} role="status">
      <svg viewBox="0 0 24 24" aria-label={isRefreshing ? '正在刷新' : undefined} aria-hidden={!isRefreshing}>
        <circle cx="12" cy="12" r="9" pathLength="100" />
      </svg>
    </div>
  );
}
