import { type ComponentProps, useEffect, useEffectEvent, useRef, useState } from 'react';
import { getStatusBarHeight } from '@/app/core/constrants/screen_insets';
import { wait } from '@/platform/clock';
import css from './scroll_view.module.css';

/** In pixels: the gap in which the ring turns, which is also how far the content has to come down. */
const gap = 56;
/** An answer that comes at once must not make the ring flash. */
const shortestTurn = 500;

interface Props extends ComponentProps<'div'> {
  /** Pulling down from the top runs it; the ring turns until it has completed. */
  onRefresh?: () => Promise<unknown>;
}

/** The scrolling part of a page. */
export function ScrollView({ onRefresh, className = '', children, ...props }: Props) {
  const content = useRef<HTMLDivElement>(null);
  const [isRefreshing, setRefreshing] = useState(false);
  const canPull = onRefresh !== undefined && !isRefreshing;

  const refresh = useEffectEvent(async () => {
    setRefreshing(true);
    await Promise.allSettled([onRefresh?.(), wait(shortestTurn)]);
    setRefreshing(false);
  });

  useEffect(() => {
    const box = content.current;
    const scroller = box?.parentElement;
    if (!canPull || !box || !scroller) return;
    let start: Touch | undefined;
    let pulled = 0;

    const follow = (distance: number) => {
      pulled = distance;
      if (distance > 0) box.style.setProperty('--pulled', `${distance}px`);
      else box.removeAttribute('style');
    };
    const down = ({ touches }: TouchEvent) => {
      start = touches.length === 1 && scroller.scrollTop <= 0 ? touches[0] : undefined;
      const hidden = getStatusBarHeight() - scroller.getBoundingClientRect().top;
      scroller.style.setProperty('--hidden', `${Math.max(0, hidden)}px`);
    };
    const move = (event: TouchEvent) => {
      const [touch] = event.touches;
      if (!start || !touch) return;
      const y = touch.clientY - start.clientY;
      const isPull = pulled > 0 || y > Math.abs(touch.clientX - start.clientX);
      // Once the browser scrolls, it keeps the gesture.
      if (!isPull || !event.cancelable) {
        start = undefined;
        return;
      }
      event.preventDefault();
      // The further it is pulled, the heavier it gets.
      follow(y > 0 ? 160 * (1 - Math.exp(-y / 250)) : 0);
    };
    const up = () => {
      const isEnough = pulled >= gap;
      start = undefined;
      follow(0);
      if (isEnough) refresh();
    };

    scroller.addEventListener('touchstart', down, { passive: true });
    scroller.addEventListener('touchmove', move, { passive: false });
    scroller.addEventListener('touchend', up);
    scroller.addEventListener('touchcancel', up);
    return () => {
      scroller.removeEventListener('touchstart', down);
      scroller.removeEventListener('touchmove', move);
      scroller.removeEventListener('touchend', up);
      scroller.removeEventListener('touchcancel', up);
    };
  }, [canPull]);

  return (
    <div {...props} className={`${css.scroller} ${className}`}>
      <div ref={content} className={css.content} data-refreshing={isRefreshing}>
        {onRefresh && (
          <div className={css.ring} role="status">
            <svg viewBox="0 0 24 24" role="img" aria-hidden={!isRefreshing} aria-label="正在刷新">
              <circle cx="12" cy="12" r="9" pathLength="100" />
            </svg>
          </div>
        )}
        {children}
      </div>
    </div>
  );
}
