import { BackButton } from '@/app/core/widgets/back_button';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import type { TextController } from '@/app/core/widgets/element/text_controller';
import css from './search.module.css';

interface Props {
  controller: TextController;
  onSearch: () => void;
}

/** The back button and the search field. */
export const TopBar = ({ controller, onSearch }: Props) => (
  <header className={css.bar}>
    <BackButton />
    <div className="grow">
      <h1 className="visually-hidden">搜索</h1>
      <SearchLine controller={controller} hintText="请搜索关键字" onSearch={onSearch} />
    </div>
  </header>
);
