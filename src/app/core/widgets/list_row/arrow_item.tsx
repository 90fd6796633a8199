import arrow from '@/assets/images/arrow_right.svg?raw';
import { Icon } from '../icon';
import css from './list_row.module.css';

interface Props {
  label: string;
  value?: string;
  onTap: () => void;
  type?: 'price' | 'normal';
}

/** A row that opens a chooser and shows what was chosen. */
export const ArrowItem = ({ label, value = '', onTap, type = 'normal' }: Props) => (
  <button type="button" className={`press ${css.row}`} onClick={onTap}>
    <span className="grow">{label}</span>
    {value && (
      <span className={`cut ${css.value}`} data-type={type}>
        {value}
      </span>
    )}
    <Icon svg={arrow} size={16} />
  </button>
);
