import { nav } from '@/app/core/navigation/navigator';
import back from '@/assets/images/back.svg?raw';
import cross from '@/assets/images/icon_white_close.svg?raw';
import css from './bars.module.css';
import { Icon } from './icon';

interface Props {
  /** The picture's own dark grey unless given. */
  color?: string;
  /** Called instead of going back. */
  onBack?: () => void;
  /** Shows a cross instead of the arrow, for the last page of a flow. */
  closes?: boolean;
}

/** The arrow at the left edge of a bar. */
export const BackButton = ({ color, onBack = () => nav.back(), closes }: Props) => (
  <button type="button" className={css.back} aria-label={closes ? '关闭' : '返回'} onClick={onBack}>
    <Icon svg={closes ? cross : back} size={22} color={closes ? 'currentColor' : color} />
  </button>
);
