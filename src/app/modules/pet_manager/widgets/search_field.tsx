import { observer } from 'mobx-react-lite';
import type { TextController } from '@/app/core/widgets/element/text_controller';
import { TextField } from '@/app/core/widgets/element/text_field';
import { Icon } from '@/app/core/widgets/icon';
import search from '@/assets/images/search.svg?raw';
import css from './search_field.module.css';

interface Props {
  controller: TextController;
  hintText: string;
  /** Called by the keyboard's search key. Not needed where the list is filtered with every letter. */
  onSearch?: () => void;
}

/** A white pill to search in. */
export const SearchField = observer(function SearchField({ controller, hintText, onSearch }: Props) {
  return (
    <div className={css.search}>
      <Icon svg={search} />
      <TextField controller={controller} hintText={hintText} actionKey="search" onSubmitted={onSearch} />
      {controller.text.trim() && (
        <button type="button" className="reach" aria-label="清除" onClick={controller.clear}>
          ×
        </button>
      )}
    </div>
  );
});
