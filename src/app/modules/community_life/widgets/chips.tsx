import css from './chips.module.css';

interface Props {
  words: readonly string[];
  chosen: number;
  onChoose: (place: number) => void;
}

/** What of a list is shown, in one row that scrolls sideways. */
export const Chips = ({ words, chosen, onChoose }: Props) => (
  <div className={css.chips} role="radiogroup" aria-label="筛选">
    {words.map((word, i) => (
      // biome-ignore lint/a11y/useSemanticElements: they look like buttons, not like dots
      <button
        key={word}
        type="button"
        role="radio"
        aria-checked={i === chosen}
        onClick={() => i !== chosen && onChoose(i)}
      >
        {word}
      </button>
    ))}
  </div>
);
