import { useState } from 'react';
import css from './counter.module.css';

/** Chooses a quantity, one at least. */
export function Counter({ onChanged }: { onChanged: (count: number) => void }) {
  const [count, setCount] = useState(1);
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
        disabled={count === 1}
        onClick={() => change(count - 1)}
      >
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="M5 12h14" />
        </svg>
      </button>
      <output className="num">{count}</output>
      <button type="button" className="press reach" aria-label="增加" onClick={() => change(count + 1)}>
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <path d="M5 12h14M12 5v14" />
        </svg>
      </button>
    </div>
  );
}
