import type { ReactNode } from 'react';
import { FootBar } from '../sum_bar';
import css from './order_stand.module.css';

const marks = {
  done: 'm7.5 12.3 3.2 3.2 5.8-6',
  waiting: 'M12 7.2V12l3.2 2',
  ended: 'm8.6 8.6 6.8 6.8m0-6.8-6.8 6.8',
};
export type OrderMark = keyof typeof marks;

interface Props {
  status: string;
  /** `waiting` for somebody's answer or money, or `ended` without what was ordered. */
  mark?: OrderMark;
  /** What comes next, or who is to do it. */
  hint?: string;
}

/** On top of an order's page: how it stands. */
export const OrderStand = ({ status, mark = 'done', hint }: Props) => (
  <header className={css.stand}>
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <path d={marks[mark]} />
    </svg>
    <div>
      <h2>{status}</h2>
      {hint && <p className="num">{hint}</p>}
    </div>
  </header>
);

interface ActionsProps {
  /** The last one leads. */
  buttons: readonly { text: string; look?: string }[];
  onButton: (text: string) => void;
  /** At their left, which then keep to the right edge. */
  note?: ReactNode;
}

/** At the foot of an order's page: what can be done with it. */
export const OrderFoot = ({ buttons, onButton, note }: ActionsProps) =>
  buttons.length > 0 && (
    <FootBar>
      {note !== undefined && <span className={`grow ${css.note}`}>{note}</span>}
      {buttons.map(({ text, look = '' }) => (
        <button
          key={text}
          type="button"
          className={`btn ${note === undefined ? 'grow' : css.short} ${{ main: '', gold: 'line', danger: 'danger line' }[look] ?? 'quiet'}`}
          onClick={() => onButton(text)}
        >
          {text}
        </button>
      ))}
    </FootBar>
  );
