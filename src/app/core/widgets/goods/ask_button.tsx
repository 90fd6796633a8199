import { Icon } from '../icon';
import css from './ask_button.module.css';

interface Props {
  icon: string;
  text: string;
  onTap: () => void;
}

/** Beside the main button of a page: a small way to the shop, or to ask it. */
export const AskButton = ({ icon, text, onTap }: Props) => (
  <button type="button" className={css.ask} onClick={onTap}>
    <Icon svg={icon} size={24} color="var(--ink)" />
    {text}
  </button>
);
