import css from './chips.module.css';
import { useCentred } from './use_centred';

interface Props {
  words: readonly string[];
  chosen: number;
  onChoose: (place: number) => void;
  /** What is chosen with them. */
  label?: string;
  className?: string;
}

/** One of a few, such as what of a list is shown: a row that scrolls sideways. */
export const Chips = ({ words, chosen, onChoose, label = '筛选', className = '' }: Props) => (
  <div
    ref={useCentred<HTMLDivElement>(chosen)}
    className={`${css.chips} ${className}`}
    role="radiogroup"
    aria-label={label}
  >
    {words.map((word, i) => (
      // biome-ignore lint/a11y/useSemanticElements: they look like buttons, not like dots
      <button
        key={word}
        type="button"
        role="radio"
        aria-checked={i === chosen}
        className="press reach"
        onClick={() => i !== chosen && onChoose(i)}
      >
        {word}
      </button>
    ))}
  </div>
);
