import css from './primary_tag.module.css';

interface Props {
  text: string;
  onDelete: () => void;
}

/** A chosen word that can be taken back. */
export const PrimaryTag = ({ text, onDelete }: Props) => (
  <span className={css.tag}>
    <span className="cut">{text}</span>
    <button type="button" className="reach" aria-label={`移除${text}`} onClick={onDelete}>
      x
    </button>
  </span>
);
