import type { ReactNode } from 'react';
import arrow from '@/assets/images/arrow_right.svg?raw';
import css from './block.module.css';
import { Icon } from './icon';

interface BlockProps {
  title?: string;
  /** At the right of the title. */
  action?: ReactNode;
  children?: ReactNode;
  className?: string;
}

/** A white card on a grey page for content that belongs together, such as the questions of a form. */
export const Block = ({ title, action, children, className = '' }: BlockProps) => (
  <section className={`${css.block} ${className}`}>
    {title && (
      <header>
        <h2>{title}</h2>
        {action}
      </header>
    )}
    {children}
  </section>
);

interface BlockRowProps {
  label: string;
  /** In small letters below the label. */
  note?: string;
  value?: string;
  /** Highlights `value`: bold and in the price colour. */
  isPrice?: boolean;
  /** Makes the row a button with an arrow. */
  onTap?: () => void;
  /** After the value, such as a switch. */
  children?: ReactNode;
}

/** A row of a `Block` with a label and a value. */
export function BlockRow({ label, note, value, isPrice, onTap, children }: BlockRowProps) {
  const content = (
    <>
      <span className={css.label}>
        {label}
        {note && <small className="num">{note}</small>}
      </span>
      {value && (
        <span className="num cut-2" data-price={isPrice || undefined}>
          {value}
        </span>
      )}
      {children}
      {onTap && <Icon svg={arrow} size={16} />}
    </>
  );
  const isNoted = Boolean(note);
  if (!onTap) {
    return (
      <div className={css.row} data-noted={isNoted}>
        {content}
      </div>
    );
  }
  return (
    <button type="button" className={`press ${css.row}`} data-noted={isNoted} onClick={onTap}>
      {content}
    </button>
  );
}
