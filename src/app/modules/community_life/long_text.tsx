import { useState } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import arrow from '@/assets/images/arrow_right.svg?raw';
import css from './long_text.module.css';

interface Props {
  text: string;
  /** How many lines are shown at first. */
  lines: number;
  more: string;
  less: string;
}

/** What a resident has written; its end comes with a tap where it is long. */
export function LongText({ text, lines, more, less }: Props) {
  const [isWhole, setWhole] = useState(false);
  return (
    <>
      <p className={css.text} style={{ WebkitLineClamp: isWhole ? 'none' : lines }}>
        {text}
      </p>
      {[...text].length > 90 && (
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
