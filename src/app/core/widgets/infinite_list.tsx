import { isObservableArray, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import type { PagedList } from '@/app/core/utils/paged_list';
import css from './infinite_list.module.css';
import { type Length, length } from './length';
import { Masonry } from './masonry';
import { msgSnackbar } from './msg_snackbar';
import { EmptyState, ErrorState, type ErrorTexts, LoadingState } from './states';
import { useAutoRetry } from './use_auto_retry';
import { watchSight } from './watch_sight';

interface Props<F, T> {
  /** Held by the page's controller. The first page is fetched when the list is first shown. */
  list: PagedList<F>;
  /**
   * What to render instead of `list.items`, such as grouped items or additional rows. The `id` of a row is its key:
   * without one, the state of a card may end up in its neighbour.
   */
  rows?: readonly T[];
  /** Filters the rendered rows. */
  shows?: (item: T) => boolean;
  itemBuilder: (item: T) => ReactNode;
  /** Two for cards, one for rows. */
  columns?: number;
  /** Between the cards and around them. */
  gap?: Length;
  /** Shown for an empty list, "暂无内容…" by default; null shows nothing. */
  empty?: ReactNode;
  /** Shown after the last row; "" shows nothing. */
  endText?: string;
  /** Shown until the first page has loaded; grey placeholder cards by default. */
  loading?: ReactNode;
  errorTexts?: ErrorTexts;
}

/**
 * Renders a `PagedList`, with its loading, empty and error states. Loads the next page when the resident scrolls near
 * the end. Needs a scrolling element around it, usually a `ScrollView`.
 */
export const InfiniteList = observer(function InfiniteList<F, T = F>({
  list,
  rows = list.items as readonly unknown[] as readonly T[],
  shows,
  itemBuilder,
  columns = 2,
  gap = columns > 1 ? 'var(--gap)' : 'var(--s-3)',
  empty = <EmptyState text="暂无内容，试试下拉刷新" />,
  endText = '没有更多了',
  loading = <Placeholders columns={columns} gap={gap} />,
  errorTexts,
}: Props<F, T>) {
  useEffect(() => {
    list.open();
    return reaction(
      () => list.items.length > 0 && list.error,
      (error) => error && msgSnackbar(error),
    );
  }, [list]);

  // `slice` subscribes to an observable array, which stays the same object when its rows change.
  const all = isObservableArray(rows) ? rows.slice() : rows;
  const items = shows ? all.filter(shows) : all;
  // Even if `shows` hides all loaded rows, later pages may have visible ones, so the list has to go on loading.
  if (items.length > 0 || (list.items.length > 0 && list.hasMore)) {
    // After a failed refresh, the rows may be those of another filter. The next page would be none of theirs.
    const loadMore = () => (list.error && list.hasMore ? list.retry() : list.loadMore());
    return (
      <div style={{ padding: length(gap) }}>
        <Masonry key={columns} {...{ columns, gap, itemBuilder }} items={items} onNearEnd={loadMore} />
        <Footer list={list as PagedList<unknown>} endText={endText} />
      </div>
    );
  }
  if (list.error) return <ErrorState {...errorTexts} reason={list.error} onRetry={list.retry} />;
  return list.isLoaded ? empty : loading;
});

const Footer = observer(function Footer({ list, endText }: { list: PagedList<unknown>; endText: string }) {
  useAutoRetry(list.error !== '', list.retry);
  if (list.error) {
    return (
      <button type="button" className={css.footer} onClick={list.retry}>
        加载失败，<span className="teal">点击重试</span>
      </button>
    );
  }
  if (!list.hasMore && !endText) return null;
  return (
    <p className={css.footer} role="status">
      {list.hasMore ? <i ref={watchSight} className="spin" role="img" aria-label="加载中" /> : endText}
    </p>
  );
});

/** Grey shapes like the items to come: cards side by side, cards below each other, or rows without a gap. */
function Placeholders({ columns, gap }: { columns: number; gap: Length }) {
  if (columns > 1) return <CardBones gap={gap} />;
  return gap ? <LoadingState shape="cards" /> : <LoadingState rows={6} />;
}

const CardBones = ({ gap }: { gap: Length }) => (
  <div
    className={css.bones}
    style={{ gap: length(gap), padding: length(gap) }}
    role="progressbar"
    aria-label="加载中"
  >
    {[60, 90, 75, 50].map((width) => (
      <div key={width} className="card">
        <i className="bone" />
        <i className="bone" style={{ width: `${width}%` }} />
        <i className="bone" />
      </div>
    ))}
  </div>
);
