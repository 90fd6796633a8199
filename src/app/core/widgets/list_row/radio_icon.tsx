import css from './list_row.module.css';

interface Props {
  selected: boolean;
  /** "buy" marks in orange. */
  type?: 'buy' | '';
  /** Draws a ring when not selected; without it the place stays empty. */
  showUnchecked?: boolean;
}

/** The round mark of a chosen entry. */
export const RadioIcon = ({ selected, type = '', showUnchecked = false }: Props) => (
  <i className={css.radio} data-type={type} data-selected={selected} data-ring={showUnchecked}>
    {selected && (
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d="m3.5 12l5.7 5.5L20.5 6.2" />
      </svg>
    )}
  </i>
);
