import { observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { memo, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { animate } from '@/app/core/navigation/transitions';
import down from '@/assets/images/arrow_down.svg?raw';
import { afterPaint, whenIdle } from '@/platform/clock';
import { anchorScroll } from './anchor_scroll';
import css from './chat_list.module.css';
import { ChatWindow } from './chat_window';
import { Icon } from './icon';
import { PullToRefresh } from './pull_to_refresh';

/** In pixels: how far beyond the screen messages are drawn. */
const ahead = 1000;
/** In pixels: the same while the phone is idle. About the distance of a strong fling. */
const prepared = 5000;
/** In pixels: a list this close to its end scrolls down to every new message. */
const atEnd = 60;

interface Props<T extends object> {
  /** Oldest first. Messages are compared by identity: a copied object counts as a new message. */
  items: readonly T[];
  itemBuilder: (item: T, place: number) => ReactNode;
  /** Above the oldest message. */
  header?: ReactNode;
  /** The messages stand at the bottom even when there are few, so that older ones can come above them. */
  startsAtBottom?: boolean;
  /**
   * Whether a new message scrolls the list down while the resident reads older ones; by default it does. Otherwise the
   * button 有新消息 appears.
   */
  scrollsDown?: (item: T) => boolean;
  /** Called when less than a screen of older messages is left above; repeatedly, until there are more. */
  onNearStart?: () => void;
  /** Pulling down from the top runs it. */
  onRefresh?: () => Promise<unknown>;
}

/**
 * The messages of a chat. Only those near the screen are rendered. The scroll position counts from the bottom
 * (`column-reverse`): a growing last message pushes the conversation up without a script, and older messages that load
 * above move nothing.
 */
export const ChatList = observer(function ChatList<T extends object>(props: Props<T>) {
  const { itemBuilder, header, startsAtBottom = true, scrollsDown, onNearStart, onRefresh } = props;
  const items = props.items.slice();
  const [view] = useState(() => new View<T>());
  // Runs after every render, to call `onNearStart` again when the older messages that came don't fill the screen.
  useLayoutEffect(() => view.show(items, scrollsDown, onNearStart));

  return (
    <div ref={view.attach} className={css.list} role="log" aria-busy>
      <UnseenButton view={view as View<object>} />
      <PullToRefresh onRefresh={onRefresh} isUpwards className={css.messages} data-bottom={startsAtBottom}>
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

/** Memoised, so that it doesn't render again when only its neighbours change. */
const Row = memo(function Row({ view, item, place, itemBuilder }: RowProps) {
  const row = useRef<HTMLDivElement>(null);
  // A new message makes the oldest rendered ones go and come back. Screen readers would announce them again.
  const [isBack] = useState(() => view.window.knows(item));
  useLayoutEffect(() => view.watch(item, row.current), [view, item]);
  return (
    <div ref={row} className={css.row} aria-live={isBack ? 'off' : undefined}>
      {itemBuilder(item, place)}
    </div>
  );
});

/** Reports the scroll position and the heights of the messages to the `ChatWindow`, and scrolls to new messages. */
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
  /**
   * The visible part: its distance from the end, and its height. Cached, because reading them from the DOM while rows
   * change forces a layout.
   */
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
      if (this.#start < atEnd) this.#markSeen();
      list.toggleAttribute('data-reading', this.#start > 0);
      this.#tellBusy();
      this.#drawSoon();
    };
    list.addEventListener('scroll', onScroll, { passive: true });
    this.#sizes.observe(list);
    const release = anchorScroll(list, `.${css.row}`);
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

  show(items: readonly T[], scrollsDown?: (item: T) => boolean, onNearStart?: () => void) {
    const last = items.at(-1);
    // Only a new last message scrolls the list. When one is recalled, the last one is an old one.
    const isNew = last !== undefined && !this.#items.includes(last);
    this.#items = items;
    this.#onNearStart = onNearStart;
    this.window.setItems(items);
    if (!isNew || this.#start <= 0) return this.#draw();
    if (this.#start < atEnd || (scrollsDown?.(last) ?? true)) return this.goDown();
    this.unseen.set(true);
    this.#draw();
  }

  #markSeen() {
    if (this.unseen.get()) this.unseen.set(false);
  }

  goDown = () => {
    const list = this.#list;
    if (!list) return;
    this.#markSeen();
    const distance = Math.min(this.#start, this.#height);
    // Not a smooth scroll, which would stop when the list grows. The animation only shifts the rendered messages.
    list.scrollTop = 0;
    this.#start = 0;
    this.window.draw(0, this.#height + distance);
    const from = { transform: `translateY(${distance}px)` };
    animate(list.lastElementChild, [from, { transform: 'none' }], 320).then((motion) => motion?.cancel());
  };

  #draw(fresh = 0) {
    // A hidden list, for example under another page, has no height.
    if (!this.#height) return;
    const end = this.#start + this.#height;
    this.window.draw(this.#start, end, ahead, fresh);
    if (this.window.isComplete) this.#prepare();
    else this.#drawSoon();
    if (this.window.height - end < this.#height) this.#onNearStart?.();
  }

  /** After the next frame, renders what has scrolled into view and one message beyond it. */
  #drawSoon = () => {
    this.#cancel ??= afterPaint(() => {
      this.#cancel = undefined;
      this.#draw(1);
    });
  };

  /** While the phone is idle, renders the messages that a fling could reach, one by one. */
  #prepare = whenIdle(() => {
    const end = this.#start + this.#height;
    if (!this.#list || !this.#height) return;
    if (this.window.draw(this.#start, end, prepared, 1)) this.#prepare();
    else this.#tellBusy();
  });

  /** `aria-busy` keeps screen readers from announcing older messages that are rendered because of scrolling. */
  #tellBusy() {
    this.#list?.setAttribute('aria-busy', String(this.#start > 0));
  }
}
