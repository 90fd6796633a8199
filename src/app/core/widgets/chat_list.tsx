import { observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { animate } from '@/app/core/navigation/transitions';
import down from '@/assets/images/arrow_down.svg?raw';
import { afterPaint, whenIdle } from '@/platform/clock';
import css from './chat_list.module.css';
import { ChatWindow } from './chat_window';
import { Icon } from './icon';
import { keepSteady } from './keep_steady';
import { PullToRefresh } from './pull_to_refresh';

/** In pixels: how far beyond the screen messages are drawn. */
const ahead = 1000;
/** In pixels: how far they are while the phone is idle, which is about as far as a strong fling goes. */
const prepared = 5000;
/** In pixels: whoever is this close to the end follows the conversation. */
const atEnd = 60;

interface Props<T extends object> {
  /** Oldest first. A message is told from the others by being the same object. */
  items: readonly T[];
  itemBuilder: (item: T, place: number) => ReactNode;
  /** Above the oldest message. */
  header?: ReactNode;
  /** The messages stand at the bottom even when there are few, so that older ones can come above them. */
  isResumed?: boolean;
  /** Whether a new message brings whoever reads further up back down. The others wait below, and the list says so. */
  leadsDown?: (item: T) => boolean;
  /** Less than a screen is left above. May come again and again until there is more. */
  onNearStart?: () => void;
  /** Pulling down from the top runs it. */
  onRefresh?: () => Promise<unknown>;
}

/**
 * The messages of a chat, only those near the screen. The list counts its scroll position from the bottom: growing
 * messages push the conversation up without a hand on the scroll bar, and older ones that arrive on top move nothing.
 */
export const ChatList = observer(function ChatList<T extends object>(props: Props<T>) {
  const { itemBuilder, header, isResumed = true, leadsDown, onNearStart, onRefresh } = props;
  const items = props.items.slice();
  const [view] = useState(() => new View<T>());
  // Each time: a page of older messages may be too short to fill the screen.
  useLayoutEffect(() => view.show(items, leadsDown, onNearStart));

  return (
    <div ref={view.attach} className={css.list} role="log" aria-busy>
      <UnseenButton view={view as View<object>} />
      <PullToRefresh onRefresh={onRefresh} isUpwards className={css.messages} data-resumed={isResumed}>
        {header}
        <Rows view={view as View<object>} items={items} itemBuilder={itemBuilder as Build} />
      </PullToRefresh>
    </div>
  );
});

const UnseenButton = observer(function UnseenButton({ view }: { view: View<object> }) {
  if (!view.unseen.get()) return null;
  return (
    <button type="button" className={css.unseen} onClick={view.goDown}>
      有新消息
      <Icon svg={down} />
    </button>
  );
});

type Build = (item: object, place: number) => ReactNode;

interface RowsProps {
  view: View<object>;
  items: readonly object[];
  itemBuilder: Build;
}

const Rows = observer(function Rows({ view, items, itemBuilder }: RowsProps) {
  const { from, to, below, above } = view.window.drawn;
  const first = Math.max(0, items.length - to);
  return (
    <>
      <div style={{ height: above }} />
      {items.slice(first, items.length - from).map((item, i) => (
        <Row key={view.keyOf(item)} view={view} item={item} place={first + i} itemBuilder={itemBuilder} />
      ))}
      <div style={{ height: below }} />
    </>
  );
});

interface RowProps {
  view: View<object>;
  item: object;
  place: number;
  itemBuilder: Build;
}

/** Not drawn again when only its neighbours come and go. */
const Row = memo(function Row({ view, item, place, itemBuilder }: RowProps) {
  const row = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => view.watch(item, row.current), [view, item]);
  return (
    <div ref={row} className={css.row}>
      {itemBuilder(item, place)}
    </div>
  );
});

/** Tells the window what the resident sees and how high the messages are, and takes them to what is new. */
class View<T extends object> {
  readonly window = new ChatWindow<T>();
  /** New messages came below what is being read. */
  readonly unseen = observable.box(false);
  #list?: HTMLElement;
  #items: readonly T[] = [];
  #keys = new WeakMap<T, number>();
  #lastKey = 0;
  #onNearStart?: () => void;
  #cancel?: () => void;
  #rows = new WeakMap<Element, T>();
  /** What is in view, as distances from the end. Asking for them while rows come and go would lay everything out. */
  #start = 0;
  #height = 0;
  #sizes = new ResizeObserver((entries) => {
    for (const { target, borderBoxSize } of entries) {
      const height = borderBoxSize[0]?.blockSize ?? 0;
      const item = this.#rows.get(target);
      if (item) this.window.measured(item, height);
      else {
        this.#height = height;
        this.#draw();
      }
    }
  });

  keyOf(item: T): number {
    const key = this.#keys.get(item) ?? ++this.#lastKey;
    this.#keys.set(item, key);
    return key;
  }

  attach = (list: HTMLElement | null) => {
    if (!list) return;
    this.#list = list;
    const onScroll = () => {
      this.#start = -list.scrollTop;
      if (this.#start < atEnd) this.#see();
      list.toggleAttribute('data-reading', this.#start > 0);
      this.#tellBusy();
      this.#drawSoon();
    };
    list.addEventListener('scroll', onScroll, { passive: true });
    this.#sizes.observe(list);
    const release = keepSteady(list, `.${css.row}`);
    return () => {
      list.removeEventListener('scroll', onScroll);
      this.#sizes.disconnect();
      release();
      this.#cancel?.();
      this.#cancel = undefined;
      this.#list = undefined;
    };
  };

  watch(item: T, row: Element | null) {
    if (!row) return;
    this.#rows.set(row, item);
    this.#sizes.observe(row);
    return () => this.#sizes.unobserve(row);
  }

  show(items: readonly T[], leadsDown?: (item: T) => boolean, onNearStart?: () => void) {
    const last = items.at(-1);
    // A message that is taken back brings nobody down.
    const isNew = last !== undefined && !this.#items.includes(last);
    this.#items = items;
    this.#onNearStart = onNearStart;
    this.window.setItems(items);
    if (!isNew || this.#start <= 0) return this.#draw();
    if (this.#start < atEnd || (leadsDown?.(last) ?? true)) return this.goDown();
    this.unseen.set(true);
    this.#draw();
  }

  #see() {
    if (this.unseen.get()) this.unseen.set(false);
  }

  goDown = () => {
    const list = this.#list;
    if (!list) return;
    this.#see();
    const distance = Math.min(this.#start, this.#height);
    // At once, because a list that grows below what is read would stop a scroll on its way; only the eye travels.
    list.scrollTop = 0;
    this.#start = 0;
    this.window.draw(0, this.#height + distance);
    const from = { transform: `translateY(${distance}px)` };
    animate(list.lastElementChild, [from, { transform: 'none' }], 320).then((motion) => motion?.cancel());
  };

  #draw(fresh = 0) {
    // Hidden, as under another page, it has no size.
    if (!this.#height) return;
    const end = this.#start + this.#height;
    this.window.draw(this.#start, end, ahead, fresh);
    if (this.window.isComplete) this.#prepare();
    else this.#drawSoon();
    if (this.window.height - end < this.#height) this.#onNearStart?.();
  }

  /** Once in a frame, in what it leaves of its time; the next one then lays it out. */
  #drawSoon = () => {
    this.#cancel ??= afterPaint(() => {
      this.#cancel = undefined;
      this.#draw(1);
    });
  };

  /** One by one, the messages that a fling would come to. */
  #prepare = whenIdle(() => {
    const end = this.#start + this.#height;
    if (!this.#list || !this.#height) return;
    if (this.window.draw(this.#start, end, prepared, 1)) this.#prepare();
    else this.#tellBusy();
  });

  /** Screen readers say what comes at the end, not what is drawn for the eye that travels. */
  #tellBusy() {
    this.#list?.setAttribute('aria-busy', String(this.#start > 0));
  }
}
