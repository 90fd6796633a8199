import type { ReactNode } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import arrow from '@/assets/images/arrow_right.svg?raw';
import css from './settings_row.module.css';

interface Props {
  title: string;
  /** The current value. */
  value?: ReactNode;
  onTap: () => void;
}

/** A row that leads to a setting. */
export const SettingsRow = ({ title, value, onTap }: Props) => (
  <button type="button" className={`press ${css.row}`} onClick={onTap}>
    <span className="grow">{title}</span>
    <span className={`num ${css.value}`}>{value}</span>
    <Icon svg={arrow} size={16} />
  </button>
);
