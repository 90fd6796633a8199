import type { ReactNode } from 'react';
import css from './facts.module.css';

export type FactLine = [label: string, value: ReactNode, more?: ReactNode];

/** Lines of a label, its value, and optionally a button. Lines without a value are left out. */
export const Facts = ({ lines }: { lines: readonly FactLine[] }) => (
  <dl className={css.facts}>
    {lines
      .filter(([, value]) => value)
      .map(([label, value, more]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd className="num" data-more={Boolean(more)}>
            {value}
            {more}
          </dd>
        </div>
      ))}
  </dl>
);

/** A small button after a value, such as to copy it. */
export const FactButton = ({ text, onTap }: { text: string; onTap: () => void }) => (
  <button type="button" className={`reach ${css.button}`} onClick={onTap}>
    {text}
  </button>
);
