import { Icon } from '@/app/core/widgets/icon';
import css from './outline_button.module.css';

interface Props {
  icon: string;
  text: string;
  onTap: () => void;
  /** Teal instead of red. */
  isQuiet?: boolean;
}

/** A small button to call a group leader, or to navigate to the pick-up point. */
export const OutlineButton = ({ icon, text, onTap, isQuiet }: Props) => (
  <button type="button" className={`reach ${css.outline}`} data-quiet={isQuiet} onClick={onTap}>
    <Icon svg={icon} size={14} color="currentColor" />
    {text}
  </button>
);
