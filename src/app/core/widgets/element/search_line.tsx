import type { ReactNode } from 'react';
import find from '@/assets/images/search.svg?raw';
import { Icon } from '../icon';
import css from './inputs.module.css';
import type { TextController } from './text_controller';
import { TextField } from './text_field';

interface Props {
  controller: TextController;
  hintText: string;
  onSearch?: () => void;
  /** Makes the keyboard's action key search, too. By default, it only hides the keyboard. */
  submits?: boolean;
  look?: 'gray' | 'white';
  /** Replaces the magnifying glass. */
  leading?: ReactNode;
}

/** A search field above the list that it searches. Separate search pages have a `SearchBar` instead. */
export const SearchLine = (props: Props) => {
  const { controller, hintText, onSearch, submits, look = 'white', leading } = props;
  return (
    <div className={css.search} data-look={look}>
      {leading ?? <Icon svg={find} size={18} color="var(--hint)" />}
      <TextField
        controller={controller}
        hintText={hintText}
        maxLength={20}
        {...(submits && { actionKey: 'search', onSubmitted: onSearch })}
      />
      <button type="button" className="reach" onClick={onSearch}>
        搜索
      </button>
    </div>
  );
};
