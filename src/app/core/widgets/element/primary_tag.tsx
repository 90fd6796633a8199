/*
 * Shows a word beside a cross button and keeps no state: the tag stays until the parent stops
 * rendering it.
 */
import cross from '@/assets/images/icon_white_close.svg?raw';
import { Icon } from '../icon';
import css from './primary_tag.module.css';

interface Props {
  text: string;
  /**
   * Isn't told `text`, so the parent's callback must know which word to remove.
   */
  onDelete: () => void;
}

/** A chosen word, with a button that removes it. */
export const PrimaryTag = ({ text, onDelete }: Props) => (
  <span className={css.tag}>
    <span className="cut">{text}</span>
    <button type="button" className="reach" aria-label={`移除${text}`} data-deliberate onClick={onDelete}>
      <Icon svg={cross} color="currentColor" />
    </button>
  </span>
);
