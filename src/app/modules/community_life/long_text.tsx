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

/** What a resident has written; its end comes with a tap where it is long. */
export function LongText({ text, tag: Tag = 'p', lines, more, less }: Props) {
  const [isWhole, setWhole] = useState(false);
  const [isCut, setCut] = useState(false);
  const words = useRef<HTMLHeadingElement>(null);
  // Characters tell little: a short list can take many lines, and a story may just fit.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another height
  useLayoutEffect(() => {
    if (isWhole) return;
    const box = words.current as HTMLElement;
    // On a page that is still coming in, it gets its own size a moment later.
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
