import { useState } from 'react';
import { toast } from '../toast';
import css from './counter.module.css';

interface Props {
  /** For pages that also change the number elsewhere. Without it, the counter keeps its own. */
  value?: number;
  onChanged: (count: number) => void;
  /** Called on a tap on the number, to let the resident type it. */
  onType?: () => void;
  /** The toast when the resident tries to go below 1. */
  minimumText?: string;
}

/** Chooses a quantity, one at least. */
export function Counter({ value, onChanged, onType, minimumText = '数量最少为1' }: Props) {
  const [own, setCount] = useState(1);
  const count = value ?? own;
  const change = (next: number) => {
    setCount(next);
    onChanged(next);
  };
  return (
    <div className={css.counter}>
      <button
        type="button"
        className="press reach"
        aria-label="减少"
        aria-disabled={count === 1}
        onClick={() => (count > 1 ? change(count - 1) : toast(minimumText))}
      >
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="M5 12h14" />
        </svg>
      </button>
      <output className="num">
        {onType ? (
          <button type="button" aria-label={`数量 ${count}`} onClick={onType}>
            {count}
          </button>
        ) : (
          count
        )}
      </output>
      <button type="button" className="press reach" aria-label="增加" onClick={() => change(count + 1)}>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="M5 12h14M12 5v14" />
        </svg>
      </button>
    </div>
  );
}
