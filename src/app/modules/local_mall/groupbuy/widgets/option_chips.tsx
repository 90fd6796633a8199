import css from './option_chips.module.css';

interface Props {
  label: string;
  options: readonly string[];
  chosen: number;
  onChoose: (option: number) => void;
}

/** A few short answers of which one holds. */
export const OptionChips = ({ label, options, chosen, onChoose }: Props) => (
  <div className={css.chips} role="radiogroup" aria-label={label}>
    {options.map((option, i) => (
      // biome-ignore lint/a11y/useSemanticElements: a whole pill is tapped
      <button
        key={option}
        type="button"
        role="radio"
        aria-checked={i === chosen}
        className="press cut"
        onClick={() => onChoose(i)}
      >
        {option || '--'}
      </button>
    ))}
  </div>
);
