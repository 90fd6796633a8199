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
  <svg className={css.radio} data-type={type} viewBox="0 0 15 15" aria-hidden="true">
    {selected ? (
      <>
        <circle cx="7.5" cy="7.5" r="7.5" fill="currentColor" stroke="none" />
        <path d="m4.3 7.5 2.1 2.1 4.3-4.3" />
      </>
    ) : (
      showUnchecked && <circle cx="7.5" cy="7.5" r="7" />
    )}
  </svg>
);
