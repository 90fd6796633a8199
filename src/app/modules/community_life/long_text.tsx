import { useLayoutEffect, useRef, useState } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import arrow from '@/assets/images/arrow_right.svg?raw';
import css from './long_text.module.css';

interface Props {
  text: string;
  tag?: 'p' | 'h2';
  /** How many lines are shown at first. */
  lines: number;
  more: string;
  less: string;
}

/** A text cut off after `lines` lines, with a button that shows the rest. */
export function LongText({ text, tag: Tag = 'p', lines, more, less }: Props) {
  const [isWhole, setWhole] = useState(false);
  const [isCut, setCut] = useState(false);
  const words = useRef<HTMLHeadingElement>(null);
  // Measured, because the number of characters doesn't tell how many lines a text takes.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another height
  useLayoutEffect(() => {
    if (isWhole) return;
    const box = words.current as HTMLElement;
    // While the page is opening, the text doesn't have its final size yet.
    const size = new ResizeObserver(() => setCut(box.scrollHeight > box.clientHeight + 1));
    size.observe(box);
    return () => size.disconnect();
  }, [text, isWhole]);
  return (
    <>
      <Tag ref={words} className={css.text} style={{ WebkitLineClamp: isWhole ? 'none' : lines }}>
        {text}
      </Tag>
      {isCut && (
        <button
          type="button"
          className={`reach ${css.more}`}
          aria-expanded={isWhole}
          onClick={() => setWhole(!isWhole)}
        >
          {isWhole ? less : more}
          <Icon svg={arrow} size={13} />
        </button>
      )}
    </>
  );
}
