import type { ReactNode } from 'react';
import css from './facts.module.css';

export type FactLine = [label: string, value: ReactNode, more?: ReactNode];

/** Particulars, line by line: what it is, what it says, and what can be done with it. Lines without a value are left out. */
export const Facts = ({ lines }: { lines: readonly FactLine[] }) => (
  <dl className={css.facts}>
    {lines
      .filter(([, value]) => value)
      .map(([label, value, more]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd className="num">
            {value}
            {more}
          </dd>
        </div>
      ))}
  </dl>
);

/** After a value: takes it to the clipboard, for example. */
export const FactButton = ({ text, onTap }: { text: string; onTap: () => void }) => (
  <button type="button" className={`reach ${css.button}`} onClick={onTap}>
    {text}
  </button>
);
