import { useEffect, useRef } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import find from '@/assets/images/search.svg?raw';
import { BackButton } from '../back_button';
import type { TextController } from '../element/text_controller';
import { TextField } from '../element/text_field';
import { Icon } from '../icon';
import css from './search.module.css';

interface Props {
  controller: TextController;
  hint: string;
  /** What screen readers call the page. */
  title?: string;
  /** Called by the search button and by the keyboard's action key. */
  onSearch: (text: string) => void;
  /** The search button's text. */
  text?: string;
  /** Shows "取消", which leads back, in place of the arrow and the search button. Only the keyboard searches then. */
  cancels?: boolean;
  maxLength?: number;
  /** Focuses the field as soon as the page opens. */
  opensKeyboard?: boolean;
}

/** The top bar of a search page: back button, search field and search button. */
export function SearchBar({
  controller,
  hint,
  title = '搜索',
  onSearch,
  text = '搜索',
  cancels,
  maxLength = 30,
  opensKeyboard,
}: Props) {
  const field = useRef<HTMLElement>(null);
  useEffect(() => {
    if (opensKeyboard) field.current?.focus({ preventScroll: true });
  }, [opensKeyboard]);
  const search = () => {
    (document.activeElement as HTMLElement | null)?.blur();
    onSearch(controller.text);
  };
  return (
    <form
      className={css.bar}
      onSubmit={(event) => {
        event.preventDefault();
        search();
      }}
    >
      {!cancels && <BackButton />}
      <div>
        <h1 className="visually-hidden">{title}</h1>
        <Icon svg={find} size={18} color="currentColor" />
        <TextField
          controller={controller}
          focusNode={field}
          hintText={hint}
          maxLength={maxLength}
          actionKey="search"
          onSubmitted={search}
        />
      </div>
      {cancels ? (
        <button type="button" onClick={() => nav.back()}>
          取消
        </button>
      ) : (
        <button type="submit">{text}</button>
      )}
    </form>
  );
}
