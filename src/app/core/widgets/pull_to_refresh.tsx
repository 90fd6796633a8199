import { type ComponentProps, useEffect, useEffectEvent, useRef, useState } from 'react';
import { onPull } from '@/app/core/navigation/on_pull';
import { getStatusBarHeight } from '@/app/core/theme/screen_insets';
import { wait } from '@/platform/clock';
import css from './pull_to_refresh.module.css';

/** In pixels: the gap in which the ring turns, and how far the content has to be pulled down to start a refresh. */
const gap = 56;
/** In milliseconds: the ring turns at least this long, so that it doesn't flash when the response is quick. */
const shortestTurn = 500;

interface Props extends ComponentProps<'div'> {
  /** Pulling down from the top runs it; the ring turns until it has completed. */
  onRefresh?: () => Promise<unknown>;
  /** The list counts its scroll position from the bottom. */
  isUpwards?: boolean;
}

/** Wraps the whole content of a scrolling element and lets the resident pull it down to refresh. */
export function PullToRefresh({ onRefresh, isUpwards = false, className = '', children, ...props }: Props) {
  const content = useRef<HTMLDivElement>(null);
  const [isRefreshing, setRefreshing] = useState(false);
  const canPull = onRefresh !== undefined && !isRefreshing;

  const refresh = async () => {
    setRefreshing(true);
    try {
      await Promise.all([onRefresh?.(), wait(shortestTurn)]);
    } finally {
      setRefreshing(false);
    }
  };
  const pulled = useEffectEvent(refresh);

  useEffect(() => {
    const box = content.current;
    const list = box?.parentElement;
    if (!canPull || !box || !list) return;
    const isAtTop = () => list.scrollTop <= (isUpwards ? list.clientHeight - list.scrollHeight + 1 : 0);
    // The further the content is pulled, the less it follows the finger.
    const comesDown = (distance: number) => 160 * (1 - Math.exp(-distance / 250));
    return onPull(list, 'y', {
      accepts: isAtTop,
      start() {
        const { top } = list.getBoundingClientRect();
        // A chat with only a few messages begins below the top of the list.
        const above = isUpwards ? box.getBoundingClientRect().top - top : 0;
        const hidden = Math.max(0, getStatusBarHeight() - top) - above;
        list.style.setProperty('--hidden', `${hidden}px`);
        return isAtTop();
      },
      move(distance) {
        box.style.setProperty('--pulled', `${comesDown(distance)}px`);
        box.style.setProperty('--part', String(Math.min(1, comesDown(distance) / gap)));
      },
      end(distance) {
        box.removeAttribute('style');
        if (comesDown(distance) >= gap) pulled();
      },
    });
  }, [canPull, isUpwards]);

  return (
    <div {...props} ref={content} className={`${css.content} ${className}`} data-refreshing={isRefreshing}>
      {onRefresh && (
        <div className={css.ring}>
          {/* Screen readers can't pull. */}
          <button type="button" className="visually-hidden" disabled={isRefreshing} onClick={refresh}>
            刷新
          </button>
          <span role="status">
            <svg viewBox="0 0 24 24" role="img" aria-hidden={!isRefreshing} aria-label="正在刷新">
              <circle cx="12" cy="12" r="9" pathLength="100" />
            </svg>
          </span>
        </div>
      )}
      {children}
    </div>
  );
}
