import { observer } from 'mobx-react-lite';
import { type ReactNode, useLayoutEffect, useState } from 'react';
import { clock } from '@/platform/clock';
import { type Length, length } from './length';
import css from './masonry.module.css';
import { MasonryLayout } from './masonry_layout';
import { scrollerOf } from './scroller_of';

/** In pixels: how far beyond the screen cards are drawn, and how close to the last one is near the end. */
const ahead = 1000;
const nearEnd = 200;

interface Props<T> {
  items: readonly T[];
  itemBuilder: (item: T) => ReactNode;
  columns: number;
  gap: Length;
  /** Each time the resident comes near the end. */
  onNearEnd: () => void;
}

/** Cards in columns, in anything that scrolls. Only those near the screen exist, however many there are. */
export const Masonry = observer(function Masonry<T>(props: Props<T>) {
  const { items, itemBuilder, columns, gap, onNearEnd } = props;
  const [grid] = useState(() => new Grid<T>(columns));
  useLayoutEffect(() => grid.setItems(items), [grid, items]);
  useLayoutEffect(() => grid.drawn(onNearEnd));

  // No custom properties here: each card would inherit its own, and the browser compute every style in it anew.
  const share = `(100% + ${length(gap)}) / ${columns}`;
  return (
    <div ref={grid.attach} className={css.grid} style={{ height: grid.layout.height }}>
      {grid.layout.drawn.map(({ key, item, column, top }) => (
        <div
          key={key}
          ref={grid.watch}
          data-key={key}
          className={css.cell}
          style={{
            left: `calc(${share} * ${column})`,
            width: `calc(${share} - ${length(gap)})`,
            paddingBottom: length(gap),
            transform: `translateY(${top}px)`,
          }}
        >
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

/** Not drawn again when only places change. */
const Cell = observer(function Cell({ item, itemBuilder }: CellProps) {
  return itemBuilder(item);
});

/** Tells the layout how large the cards are and what the resident sees. */
class Grid<T> {
  readonly layout;
  #box?: HTMLElement;
  #scroller?: HTMLElement;
  #sizes = new ResizeObserver(() => this.measure());
  #stop = () => {};
  #isAhead = false;
  #isNearEnd = false;
  #onNearEnd = () => {};

  constructor(columns: number) {
    this.layout = new MasonryLayout<T>(columns);
  }

  attach = (box: HTMLElement | null) => {
    if (!box) return;
    const scroller = scrollerOf(box);
    const onScroll = () => this.#draw();
    this.#box = box;
    this.#scroller = scroller;
    scroller.addEventListener('scroll', onScroll, { passive: true });
    this.#sizes.observe(scroller);
    return () => {
      scroller.removeEventListener('scroll', onScroll);
      this.#sizes.unobserve(scroller);
      this.#stop();
      this.#box = undefined;
    };
  };

  watch = (card: HTMLElement | null) => {
    if (!card) return;
    this.#sizes.observe(card);
    return () => this.#sizes.unobserve(card);
  };

  setItems(items: readonly T[]) {
    this.layout.setItems(items);
    this.#isNearEnd = false;
    this.#isAhead = false;
  }

  /** Cards in view are measured at once, to find their place before anything is painted; others wait for their frame. */
  drawn(onNearEnd: () => void) {
    this.#onNearEnd = onNearEnd;
    if (this.#isAhead) this.#isAhead = false;
    else this.measure();
  }

  measure() {
    if (!this.#box) return;
    const cards = Array.from(this.#box.children) as HTMLElement[];
    const width = this.#box.clientWidth;
    if (width) {
      this.layout.measured(
        width,
        cards.map((card) => [card.dataset.key as string, card.offsetHeight]),
      );
    }
    this.#draw();
  }

  #draw(fresh = 0) {
    if (!this.#box || !this.#scroller) return;
    const screen = this.#scroller.getBoundingClientRect();
    const top = screen.top - this.#box.getBoundingClientRect().top;
    const bottom = top + screen.height;
    if (this.layout.draw(top, bottom, ahead, fresh)) {
      this.#isAhead = fresh > 0;
      return;
    }
    if (!this.layout.isComplete) this.#drawAhead();
    // Hidden, as in another tab, the list has no size, and each page would seem to need the next.
    if (!this.#box.clientWidth) return;
    const wasNearEnd = this.#isNearEnd;
    this.#isNearEnd = bottom > this.layout.height - nearEnd;
    if (this.#isNearEnd && !wasNearEnd) this.#onNearEnd();
  }

  /** One card in what a frame leaves of its time; the next frame then lays it out. */
  #drawAhead() {
    this.#stop();
    const frame = requestAnimationFrame(() => {
      this.#stop = clock.after(0, () => this.#draw(1));
    });
    this.#stop = () => cancelAnimationFrame(frame);
  }
}
