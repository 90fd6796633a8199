import { observer } from 'mobx-react-lite';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { afterPaint, whenIdle } from '@/platform/clock';
import { type Length, length } from './length';
import css from './masonry.module.css';
import { MasonryLayout } from './masonry_layout';
import { scrollerOf } from './scroller_of';

/** In pixels: how far beyond the screen cards are rendered, in the direction of scrolling and in the opposite one. */
const ahead = 1200;
const behind = 500;
/** In pixels: the same in both directions while the phone is idle. About the distance of a strong fling. */
const prepared = 5000;
/** In pixels: the height of new cards that a frame has time for, and how close to the end `onNearEnd` is called. */
const inFrame = 200;
const nearEnd = 200;
/** In pixels: how far the list moves before it looks for cards to draw. */
const step = 80;
/** In milliseconds: scroll events that follow each other faster belong to one movement. */
const oneMovement = 150;

interface Props<T> {
  items: readonly T[];
  itemBuilder: (item: T) => ReactNode;
  columns?: number;
  gap?: Length;
  /** Each time the resident comes near the end. */
  onNearEnd?: () => void;
}

/** Cards in columns, inside any scrolling element. Only those near the screen are rendered. */
export const Masonry = observer(function Masonry<T>(props: Props<T>) {
  const { items, itemBuilder, columns = 1, gap = 0, onNearEnd } = props;
  const [grid] = useState(() => new Grid<T>(columns));
  useLayoutEffect(() => grid.setItems(items), [grid, items]);
  useLayoutEffect(() => grid.drawn(onNearEnd));

  const space = length(gap);
  // The gap is part of the cell, so that the columns start at whole shares of the grid's width.
  const style = { width: `${100 / columns}%`, padding: `0 ${space} ${space} 0` };
  return (
    <div ref={grid.attach} className={css.grid} style={{ marginRight: `calc(-1 * ${space})` }}>
      {grid.layout.drawn.map(({ key, item }) => (
        <div key={key} ref={grid.watch} data-key={key} className={css.cell} style={style}>
          <Cell item={item} itemBuilder={itemBuilder as CellProps['itemBuilder']} />
        </div>
      ))}
    </div>
  );
});

interface CellProps {
  item: unknown;
  itemBuilder: (item: unknown) => ReactNode;
}

/** A component of its own, so that a card doesn't render again when its neighbours change. */
const Cell = observer(function Cell({ item, itemBuilder }: CellProps) {
  return itemBuilder(item);
});

/**
 * Reports the card sizes and the visible range to the `MasonryLayout`, and positions the cards. While the list scrolls,
 * each frame renders only a few new cards. The `ResizeObserver` measures them: reading their size right away would
 * force a second layout.
 */
class Grid<T> {
  readonly layout;
  #box?: HTMLElement;
  #scroller?: HTMLElement;
  #cells = new Map<string, { element: HTMLElement; place: string }>();
  #cellSizes = new ResizeObserver((cells) => this.#measure(true, cells.map(keyOf)));
  #surroundings = new ResizeObserver(() => {
    this.#locate();
    this.#measure(true);
  });

  /** Where the list begins in the scrolling content; then the top and the height of its visible part. */
  #offset = 0;
  #top = 0;
  #screen = 0;
  #isGoingUp = false;
  #scrolledAt = 0;
  /** How far a hidden list, which can't scroll, has to be scrolled once it is visible. */
  #owed = 0;

  #isInTurn = false;
  /** The value of `#top` when all cards within reach had been rendered; undefined while some are missing. */
  #completeAt?: number;
  #stopTurn?: () => void;
  #isNearEnd = false;
  #onNearEnd?: () => void;

  constructor(private readonly columns: number) {
    this.layout = new MasonryLayout<T>(columns);
  }

  attach = (box: HTMLElement | null) => {
    if (!box) return;
    const scroller = scrollerOf(box);
    this.#box = box;
    this.#scroller = scroller;
    // `#keepPlace` replaces the browser's scroll anchoring, which iPhones lack. Both together would scroll twice.
    scroller.style.overflowAnchor = 'none';
    scroller.addEventListener('scroll', this.#onScroll, { passive: true });
    this.#surroundings.observe(scroller);
    // This element also resizes with the content above the list.
    const content = [...scroller.children].find((child) => child.contains(box));
    if (content && content !== box) this.#surroundings.observe(content);
    return () => {
      scroller.removeEventListener('scroll', this.#onScroll);
      this.#surroundings.disconnect();
      this.#stopTurn?.();
      this.#stopTurn = undefined;
      this.#box = undefined;
    };
  };

  watch = (element: HTMLElement | null) => {
    if (!element) return;
    const key = element.dataset.key as string;
    this.#cells.set(key, { element, place: '' });
    this.#cellSizes.observe(element);
    return () => {
      this.#cells.delete(key);
      this.#cellSizes.unobserve(element);
    };
  };

  setItems(items: readonly T[]) {
    this.#keepPlace(() => this.layout.setItems(items));
    this.#isNearEnd = false;
    this.#isInTurn = false;
  }

  /**
   * Runs after each render. Cards added while scrolling are measured later, by the `ResizeObserver`; all others are
   * measured and positioned before the browser paints.
   */
  drawn(onNearEnd?: () => void) {
    this.#onNearEnd = onNearEnd;
    if (this.#isInTurn) {
      this.#arrange();
    } else {
      this.#locate();
      this.#measure(false);
    }
    this.#isInTurn = false;
  }

  #locate() {
    if (!this.#box || !this.#scroller || !this.#width) return;
    this.#screen = this.#scroller.clientHeight;
    const offset = distanceDown(this.#box) - distanceDown(this.#scroller);
    const moved = offset - this.#offset;
    this.#offset = offset;
    if (this.#top > 0) this.#keepPlace(() => {}, moved);
    this.#readScrollTop();
  }

  #measure(inTurn: boolean, keys = this.layout.drawn.map(({ key }) => key)) {
    const width = this.#width;
    if (!width) return;
    // Skips cards that aren't mounted yet: with a height of 0, the next card would get the same position.
    const heights = keys.flatMap((key): [string, number][] => {
      const cell = this.#cells.get(key);
      return cell ? [[key, cell.element.offsetHeight]] : [];
    });
    this.#keepPlace(() => this.layout.measured(width, heights));
    this.#draw(inTurn);
  }

  /** 0 while the list is hidden, as in another tab: then nothing has a size. */
  get #width() {
    return this.#box?.clientWidth ?? 0;
  }

  /** Runs `change` and scrolls as far as it has moved the visible cards, so that they stay in place on the screen. */
  #keepPlace(change: () => void, moved = 0) {
    const by = this.layout.shift(this.#top, change) + moved + this.#owed;
    this.#arrange();
    if (!by) return;
    this.#top += by - this.#owed;
    this.#owed = this.#width ? 0 : by;
    if (this.#scroller && !this.#owed) this.#scroller.scrollTop += by;
  }

  #arrange() {
    const { layout } = this;
    layout.place(this.#top + this.#screen, layout.drawn.at(-1)?.index);
    if (this.#box) this.#box.style.height = `${layout.height}px`;
    const share = 100 / this.columns;
    for (const { key, column, top } of layout.drawn) {
      const cell = this.#cells.get(key);
      const place = `${top}px auto auto ${column * share}%`;
      if (cell && cell.place !== place) cell.element.style.inset = cell.place = place;
    }
  }

  #onScroll = ({ timeStamp }: Event) => {
    if (!this.#width) return;
    const isMoving = timeStamp - this.#scrolledAt < oneMovement;
    this.#scrolledAt = timeStamp;
    this.#readScrollTop();
    const isComplete = this.#completeAt !== undefined && Math.abs(this.#top - this.#completeAt) < step;
    if (!isMoving || !isComplete) this.#draw(isMoving);
  };

  #readScrollTop() {
    const top = (this.#scroller?.scrollTop ?? 0) - this.#offset;
    if (top !== this.#top) this.#isGoingUp = top < this.#top;
    this.#top = top;
  }

  /** Renders the visible cards at once, unless `inTurn`, and all others a few per frame. */
  #draw(inTurn: boolean) {
    const { layout } = this;
    const isAtOnce = !inTurn || layout.drawn.length === 0;
    // The new cards are measured once they are rendered, and `#measure` calls `#draw` again.
    if (isAtOnce && this.#choose(0)) return;
    if (this.#stopTurn) return;
    this.#stopTurn = afterPaint(() => {
      this.#stopTurn = undefined;
      this.#drawNext();
    });
  }

  #choose(fresh: number, [above, below] = this.#isGoingUp ? [ahead, behind] : [behind, ahead]) {
    return this.layout.draw(this.#top, this.#top + this.#screen, { above, below, fresh });
  }

  #drawNext() {
    this.#isInTurn = this.#choose(inFrame);
    this.#completeAt = this.#isInTurn ? undefined : this.#top;
    if (this.#isInTurn) return;
    this.#arrange();
    const wasNearEnd = this.#isNearEnd;
    this.#isNearEnd = this.#width > 0 && this.#top + this.#screen > this.layout.height - nearEnd;
    if (this.#isNearEnd && !wasNearEnd) this.#onNearEnd?.();
    this.#prepare();
  }

  /** While the phone is idle, renders a card or two that a fling could reach. Measuring them leads here again. */
  #prepare = whenIdle(() => {
    if (this.#width && !this.#stopTurn) this.#isInTurn = this.#choose(2 * inFrame, [prepared, prepared]);
  });
}

const keyOf = ({ target }: ResizeObserverEntry) => (target as HTMLElement).dataset.key as string;

/** The distance from the top of the page, regardless of scrolling and transforms. */
function distanceDown(element: HTMLElement): number {
  const parent = element.offsetParent as HTMLElement | null;
  return element.offsetTop + (parent ? distanceDown(parent) : 0);
}
