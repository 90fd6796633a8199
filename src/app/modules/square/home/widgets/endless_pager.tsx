import { type PointerEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { preventFling } from '@/app/core/utils/prevent_fling';
import css from './endless_pager.module.css';

interface Props {
  page: number;
  /** Called as soon as a swipe is decided, while the strip is still moving. */
  onPage: (page: number) => void;
  /** Called when the strip has stopped: the time for work that would make it stutter. */
  onRest: () => void;
  children: (page: number) => ReactNode;
}

/** A finger moves this far, in pixels, before a tap becomes a swipe. */
const slop = 8;
/** In pixels per millisecond: a faster swipe turns the page, however short it is. */
const flick = 0.25;
/** The part of a page's height that a slow swipe must cover to turn it. */
const enough = 0.22;
const around = [-1, 0, 1];

interface Finger {
  id: number;
  /** Where the finger and the strip were when the swipe began, in pixels. */
  from: number;
  place: number;
  isPulling: boolean;
  /** The latest movement, with its speed in pixels per millisecond. */
  last: { y: number; at: number; speed: number };
}

/**
 * Pages one above the other, without end in both directions. Only the page in view and its two neighbours are rendered.
 * A swipe moves the strip that holds them with a transform, without work for React or the layout.
 */
export function EndlessPager({ page, onPage, onRest, children }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  const finger = useRef<Finger>(undefined);
  /** The page on which the strip rests, or to which it is moving. */
  const aim = useRef(page);
  const [middle, setMiddle] = useState(page);

  // `page` was changed from outside, not by a swipe.
  useLayoutEffect(() => {
    if (aim.current === page) return;
    aim.current = page;
    setMiddle(page);
    place(strip.current, `${-100 * page}%`);
  }, [page]);

  function down(event: PointerEvent<HTMLDivElement>) {
    const { pointerId: id, clientY: from, isPrimary, timeStamp: at } = event;
    if (!isPrimary || !strip.current) return;
    finger.current = { id, from, place: 0, isPulling: false, last: { y: from, at, speed: 0 } };
  }

  function move({
    pointerId,
    clientY: y,
    timeStamp: at,
    buttons,
    currentTarget,
  }: PointerEvent<HTMLDivElement>) {
    const { current } = finger;
    const box = strip.current;
    if (!current || !box || current.id !== pointerId || buttons === 0) return;
    if (!current.isPulling) {
      if (Math.abs(y - current.from) < slop) return;
      currentTarget.setPointerCapture(pointerId);
      // The strip may still be moving from the last swipe, so its current offset counts. The pages beside the one that
      // it moves to must be rendered before they come into view.
      current.isPulling = true;
      current.from = y;
      current.place = new DOMMatrix(getComputedStyle(box).transform).m42;
      setMiddle(aim.current);
    }
    const { last } = current;
    if (at > last.at) {
      const speed = (y - last.y) / (at - last.at);
      current.last = { y, at, speed: last.speed * 0.4 + speed * 0.6 };
    }
    const rest = -aim.current * box.clientHeight;
    const pulled = current.place + y - current.from;
    place(box, `${clamp(pulled, rest - box.clientHeight, rest + box.clientHeight)}px`);
  }

  function up({ pointerId, timeStamp, type }: PointerEvent) {
    const { current } = finger;
    const box = strip.current;
    if (!current || !box || current.id !== pointerId) return;
    finger.current = undefined;
    if (!current.isPulling) return;
    const pulled = (current.place + current.last.y - current.from) / box.clientHeight + aim.current;
    if (type !== 'pointercancel') aim.current -= turnOf(current.last, timeStamp, pulled);
    box.style.transition = '';
    box.dataset.moving = 'true';
    box.style.transform = `translateY(${-100 * aim.current}%)`;
    if (aim.current !== page) onPage(aim.current);
    // If the finger has pulled the page all the way, no transition follows, and `onTransitionEnd` isn't called.
    if (box.getAnimations().length === 0) rest();
  }

  function rest() {
    if (!strip.current || finger.current?.isPulling) return;
    delete strip.current.dataset.moving;
    setMiddle(aim.current);
    onRest();
  }

  const turn = (step: number) => {
    onPage(page + step);
    onRest();
  };

  return (
    <div
      ref={preventFling}
      className={css.view}
      onPointerDown={down}
      onPointerMove={move}
      onPointerUp={up}
      onPointerCancel={up}
    >
      <div
        ref={strip}
        className={css.strip}
        style={{ transform: `translateY(${-100 * useFirst(page)}%)` }}
        onTransitionEnd={(event) => event.target === event.currentTarget && rest()}
      >
        {around.map((distance) => (
          <div
            key={middle + distance}
            className={css.page}
            style={{ top: `${100 * (middle + distance)}%` }}
            inert={distance !== 0}
          >
            {children(middle + distance)}
          </div>
        ))}
      </div>
      {/* For screen readers, which can't swipe. */}
      {[1, -1].map((step) => (
        <button key={step} type="button" className="visually-hidden" onClick={() => turn(step)}>
          {step > 0 ? '下一个视频' : '上一个视频'}
        </button>
      ))}
    </div>
  );
}

/**
 * Where a released page goes: 1 to the one before it, -1 to the next one, 0 back to its place. `pulled` is how far it was
 * moved, as a part of its height.
 */
function turnOf({ speed, at }: Finger['last'], releasedAt: number, pulled: number): number {
  // A finger that stopped before it was lifted doesn't throw the page.
  const isThrown = releasedAt - at < 120 && Math.abs(speed) > flick;
  if (isThrown) return Math.sign(speed);
  return Math.abs(pulled) > enough ? Math.sign(pulled) : 0;
}

const useFirst = <T,>(value: T) => useState(value)[0];

const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value));

function place(strip: HTMLElement | null, to: string) {
  if (!strip) return;
  delete strip.dataset.moving;
  strip.style.transform = `translateY(${to})`;
}
