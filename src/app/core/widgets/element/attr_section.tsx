import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import type { DictionaryModel } from '@/app/data/models/dictionary_model';
import css from './attr_section.module.css';
import { BuildInput } from './build_input';
import { TextController } from './text_controller';

interface Props {
  title: string;
  options: DictionaryModel[];
  /** The chosen text, held by the form. */
  value: string;
  /** Called with a chip's label or the typed text, and with '' when the typed text is deleted. */
  onSelect: (text: string) => void;
  /** Offers a field for a choice that no chip has. */
  showOther?: boolean;
}

/** One attribute of a listing: chips of which one can be chosen, or words of the resident's own. */
export const AttrSection = observer(function AttrSection(props: Props) {
  const { title, options, value, onSelect, showOther } = props;
  const [other] = useState(() => new TextController());
  const hasOther = other.text.trim() !== '';
  const isChip = options.some(({ dictLabel }) => dictLabel === value);
  // A saved value that matches no chip goes into the field. Chips and value may arrive late, in any order.
  const given = options.length > 0 && !isChip ? value : '';
  useEffect(() => {
    if (given && !other.text) other.text = given;
  }, [given, other]);
  const choose = (label: string) => {
    other.clear();
    onSelect(label);
  };
  const type = (text: string) => {
    const typed = text.trim();
    // Blanks aren't an answer, and don't clear a selected chip.
    if (typed !== value && (typed || !isChip)) onSelect(typed);
  };
  return (
    <div className={css.section}>
      <h3>{title}</h3>
      <div className={css.chips}>
        {options.map(({ dictCode, dictLabel }) => (
          <button
            key={`${dictCode} ${dictLabel}`}
            type="button"
            className="press reach"
            aria-pressed={!hasOther && dictLabel === value}
            onClick={() => choose(dictLabel)}
          >
            {dictLabel}
          </button>
        ))}
        {showOther && (
          <BuildInput
            controller={other}
            beforeUnit="其他"
            keyboardType="text"
            maxLength={20}
            onChanged={type}
          />
        )}
      </div>
    </div>
  );
});
