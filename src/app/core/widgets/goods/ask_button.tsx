import { Icon } from '../icon';
import css from './ask_button.module.css';

interface Props {
  icon: string;
  text: string;
  onTap: () => void;
  /** For buttons that turn something on and off. */
  isOn?: boolean;
}

/** A small button beside a page's main button, such as to visit the shop or to ask it something. */
export const AskButton = ({ icon, text, onTap, isOn }: Props) => (
  <button type="button" className={css.ask} aria-pressed={isOn} onClick={onTap}>
    <Icon svg={icon} size={24} color={isOn ? undefined : 'var(--ink)'} />
    {text}
  </button>
);
