import { useEffect, useRef } from 'react';
import find from '@/assets/images/chaxun.svg?raw';
import { BackButton } from '../back_button';
import type { TextController } from '../element/text_controller';
import { TextField } from '../element/text_field';
import { Icon } from '../icon';
import css from './search.module.css';

interface Props {
  controller: TextController;
  hint: string;
  /** The button behind the field, and the keyboard's own. */
  onSearch: (text: string) => void;
  /** On that button. */
  text?: string;
  maxLength?: number;
  /** The resident came to type. */
  opensKeyboard?: boolean;
}

/** On top of a page that searches: the way back, and the field for the word. */
export function SearchBar({
  controller,
  hint,
  onSearch,
  text = '搜索',
  maxLength = 30,
  opensKeyboard,
}: Props) {
  const field = useRef<HTMLElement>(null);
  useEffect(() => {
    if (opensKeyboard) field.current?.focus({ preventScroll: true });
  }, [opensKeyboard]);
  return (
    <form
      className={css.bar}
      onSubmit={(event) => {
        event.preventDefault();
        (document.activeElement as HTMLElement | null)?.blur();
        onSearch(controller.text);
      }}
    >
      <BackButton />
      <div>
        <Icon svg={find} size={18} color="currentColor" />
        <TextField
          controller={controller}
          focusNode={field}
          hintText={hint}
          maxLength={maxLength}
          actionKey="search"
          onSubmitted={onSearch}
        />
      </div>
      <button type="submit">{text}</button>
    </form>
  );
}
