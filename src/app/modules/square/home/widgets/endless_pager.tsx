import { type PointerEvent, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { withoutThrow } from '@/app/core/utils/without_throw';
import css from './endless_pager.module.css';

interface Props {
  page: number;
  /** As soon as the finger has decided; the strip is still on its way. */
  onPage: (page: number) => void;
  /** The strip has come to rest: time for what would hold it up. */
  onRest: () => void;
  children: (page: number) => ReactNode;
}

/** A finger moves this far, in pixels, before a tap becomes a swipe. */
const slop = 8;
/** In pixels a millisecond: a quicker finger turns the page however short its way. */
const flick = 0.25;
/** The part of a page that a slow finger has to pull it. */
const enough = 0.22;
const around = [-1, 0, 1];

interface Finger {
  id: number;
  /** Where it came down, and where the strip stood. */
  from: number;
  place: number;
  isPulling: boolean;
  /** The latest movement, for its speed. */
  last: { y: number; at: number; speed: number };
}

/**
 * Pages one above the other, without end in both directions. Only those beside the one in view exist, and what moves is
 * the strip that holds them: neither React nor the layout has a part in it.
 */
export function EndlessPager({ page, onPage, onRest, children }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  const finger = useRef<Finger>(undefined);
  /** What the strip rests on, or is on its way to. */
  const aim = useRef(page);
  const [middle, setMiddle] = useState(page);

  // Somebody else has chosen the page.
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
      // It may still be on its way from the last swipe; the next page must be there before it comes into view.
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
    const { clientHeight: height } = box;
    const { speed, at, y } = current.last;
    const pulled = (current.place + y - current.from) / height + aim.current;
    // A finger that has come to a halt throws nothing.
    const thrown = timeStamp - at < 120 && Math.abs(speed) > flick ? Math.sign(speed) : 0;
    const turned = thrown || (Math.abs(pulled) > enough ? Math.sign(pulled) : 0);
    if (type !== 'pointercancel') aim.current -= turned;
    box.style.transition = '';
    box.dataset.moving = 'true';
    box.style.transform = `translateY(${-100 * aim.current}%)`;
    if (aim.current !== page) onPage(aim.current);
    // Pulled all the way, there is nothing left to move.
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
      ref={withoutThrow}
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
      {/* Screen readers have no finger to swipe with. */}
      {[1, -1].map((step) => (
        <button key={step} type="button" className="unseen" onClick={() => turn(step)}>
          {step > 0 ? '下一个视频' : '上一个视频'}
        </button>
      ))}
    </div>
  );
}

const useFirst = <T,>(value: T) => useState(value)[0];

const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value));

function place(strip: HTMLElement | null, to: string) {
  if (!strip) return;
  delete strip.dataset.moving;
  strip.style.transform = `translateY(${to})`;
}
