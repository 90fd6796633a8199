import { Icon } from '@/app/core/widgets/icon';
import find from '@/assets/images/search.svg?raw';
import css from './search_pill.module.css';

/** A button that looks like a search field, to open the search. */
export const SearchPill = ({ hint, onTap }: { hint: string; onTap: () => void }) => (
  <button type="button" className={`press reach ${css.pill}`} onClick={onTap}>
    <Icon svg={find} color="currentColor" />
    <span className="grow cut">{hint}</span>
    <b>搜索</b>
  </button>
);
