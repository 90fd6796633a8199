import type { ReactNode } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import arrow from '@/assets/images/arrow_right.svg?raw';
import cards from './cards.module.css';
import css from './record_card.module.css';

interface Props {
  picture?: ReactNode;
  title: ReactNode;
  /** Shown between `title` and `note`. */
  text?: string;
  note: ReactNode;
  /** At the right end. */
  state?: ReactNode;
  onTap: () => void;
}

/** One of several reports or checks; a tap opens it. */
export const RecordCard = ({ picture, title, text, note, state, onTap }: Props) => (
  <button type="button" className={`press ${cards.card} ${css.record}`} onClick={onTap}>
    {picture}
    <span className="grow">
      <b className="cut">{title}</b>
      {text && <span className={css.text}>{text}</span>}
      <small className="num">{note}</small>
    </span>
    {state}
    <Icon svg={arrow} size={18} />
  </button>
);
