import { observer } from 'mobx-react-lite';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { afterPaint, whenIdle } from '@/platform/clock';
import { type Length, length } from './length';
import css from './masonry.module.css';
import { MasonryLayout } from './masonry_layout';
import { scrollerOf } from './scroller_of';

/** In pixels: how far cards are drawn beyond the screen, where it is going and where it came from. */
const ahead = 1200;
const behind = 500;
/** In pixels: how far they are while the phone is idle, which is about as far as a strong fling goes. */
const prepared = 5000;
/** In pixels: new cards that a frame has time for, and how close to the last one is near the end. */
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

/** Cards in columns, in anything that scrolls. Only those near the screen exist, however many there are. */
export const Masonry = observer(function Masonry<T>(props: Props<T>) {
  const { items, itemBuilder, columns = 1, gap = 0, onNearEnd } = props;
  const [grid] = useState(() => new Grid<T>(columns));
  useLayoutEffect(() => grid.setItems(items), [grid, items]);
  useLayoutEffect(() => grid.drawn(onNearEnd));

  const space = length(gap);
  // The gap belongs to the card, so that one column is as far from the next as a card is wide.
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

/** Not drawn again when its neighbours change. */
const Cell = observer(function Cell({ item, itemBuilder }: CellProps) {
  return itemBuilder(item);
});

/**
 * Tells the layout how large the cards are and what the resident sees, and puts the cards in their places.
 * While the list moves, a frame draws one card or a few and lays them out once; measuring them at once would do it twice.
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

  /** How far the list begins below the top of what scrolls, and the part of it that is on the screen. */
  #offset = 0;
  #top = 0;
  #screen = 0;
  #isGoingUp = false;
  #scrolledAt = 0;
  /** What a hidden list, which can't scroll, still has to be scrolled by. */
  #owed = 0;

  #isInTurn = false;
  /** Where the list stood when all within reach was there; close by, there is nothing to do. */
  #completeAt = Number.NaN;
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
    // The list keeps its place by itself, since not every phone does; both together would move it twice.
    scroller.style.overflowAnchor = 'none';
    scroller.addEventListener('scroll', this.#onScroll, { passive: true });
    this.#surroundings.observe(scroller);
    // Grows with what stands above the list, too.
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

  /** Cards that came in turn wait for their frame; all others are measured and placed before anything is painted. */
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
    this.#look();
  }

  #measure(inTurn: boolean, keys = this.layout.drawn.map(({ key }) => key)) {
    const width = this.#width;
    if (!width) return;
    // A card that was chosen but isn't on the page yet has no height; 0 would put the next one in its place.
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

  /** Makes a change above or within what the resident sees, and scrolls along with it. */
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
    this.#look();
    if (!isMoving || !(Math.abs(this.#top - this.#completeAt) < step)) this.#draw(isMoving);
  };

  #look() {
    const top = (this.#scroller?.scrollTop ?? 0) - this.#offset;
    if (top !== this.#top) this.#isGoingUp = top < this.#top;
    this.#top = top;
  }

  /** What is on the screen at once, unless the list is moving; everything else in turn. */
  #draw(inTurn: boolean) {
    const { layout } = this;
    const isAtOnce = !inTurn || layout.drawn.length === 0;
    // Once it is drawn, it is measured, and that leads here again.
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
    this.#completeAt = this.#isInTurn ? Number.NaN : this.#top;
    if (this.#isInTurn) return;
    this.#arrange();
    const wasNearEnd = this.#isNearEnd;
    this.#isNearEnd = this.#width > 0 && this.#top + this.#screen > this.layout.height - nearEnd;
    if (this.#isNearEnd && !wasNearEnd) this.#onNearEnd?.();
    this.#prepare();
  }

  /** A card or two of those that a fling would come to; once they are measured, all this begins again. */
  #prepare = whenIdle(() => {
    if (this.#width && !this.#stopTurn) this.#isInTurn = this.#choose(2 * inFrame, [prepared, prepared]);
  });
}

const keyOf = ({ target }: ResizeObserverEntry) => (target as HTMLElement).dataset.key as string;

/** From the top of the page, wherever things are scrolled or pulled to. */
function distanceDown(element: HTMLElement): number {
  const parent = element.offsetParent as HTMLElement | null;
  return element.offsetTop + (parent ? distanceDown(parent) : 0);
}
