import { Icon } from '../icon';
import css from './ask_button.module.css';

interface Props {
  icon: string;
  text: string;
  onTap: () => void;
  /** Where a tap turns something on and off. */
  isOn?: boolean;
}

/** Beside the main button of a page: a small way to the shop, or to ask it. */
export const AskButton = ({ icon, text, onTap, isOn }: Props) => (
  <button type="button" className={css.ask} aria-pressed={isOn} onClick={onTap}>
    <Icon svg={icon} size={24} color={isOn ? undefined : 'var(--ink)'} />
    {text}
  </button>
);
