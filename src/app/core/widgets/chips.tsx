import css from './chips.module.css';
import { useCentred } from './use_centred';

interface Props {
  words: readonly string[];
  chosen: number;
  onChoose: (place: number) => void;
  /** For screen readers: what the chips choose. */
  label?: string;
  className?: string;
}

/** A row of options, one of them selected, such as the filters of a list. It scrolls sideways. */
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
