import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { unit } from '@/app/core/theme/scaling';
import css from './wheel.module.css';

/** In design units, as in the style sheet. */
const rowHeight = 40;

interface Props {
  /** What it turns, such as "月". */
  label: string;
  items: readonly string[];
  /** The index of the selected item. */
  chosen: number;
  onChoose: (item: number) => void;
}

/** A column that the resident scrolls until the right item is in the middle. Must stand in `Wheels`. */
export function Wheel({ label, items, chosen, onChoose }: Props) {
  const wheel = useRef<HTMLDivElement>(null);
  /** The item in the middle, as the wheel has last reported it. */
  const middle = useRef<number>(undefined);

  // Also runs when the number of items changes, such as 31 days instead of 28.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useLayoutEffect(() => {
    // Not compared with `scrollTop`: on iPhones, a turning wheel has gone on by now, and moving it back would stop it.
    if (wheel.current && middle.current !== chosen) wheel.current.scrollTop = chosen * rowHeight * unit.w;
    middle.current = chosen;
  }, [chosen, items.length]);

  const turned = () => {
    const place = Math.round((wheel.current?.scrollTop ?? 0) / (rowHeight * unit.w));
    // On iPhones, a wheel that is flung bounces at both ends.
    const item = Math.max(0, Math.min(place, items.length - 1));
    if (item === middle.current) return;
    middle.current = item;
    onChoose(item);
  };
  const turnTo = (item: number) =>
    wheel.current?.scrollTo({ top: item * rowHeight * unit.w, behavior: 'smooth' });
  return (
    <div ref={wheel} className={css.wheel} role="listbox" aria-label={label} tabIndex={0} onScroll={turned}>
      {items.map((item, i) => (
        // biome-ignore lint/a11y/useKeyWithClickEvents: the arrow keys scroll the list
        <div key={item} role="option" tabIndex={-1} aria-selected={i === chosen} onClick={() => turnTo(i)}>
          {item}
        </div>
      ))}
    </div>
  );
}

/** Wheels side by side, with one band behind the selected items. */
export const Wheels = ({ children }: { children: ReactNode }) => <div className={css.wheels}>{children}</div>;
