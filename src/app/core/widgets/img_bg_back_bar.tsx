import { type RefObject, useRef } from 'react';
import close from '@/assets/images/icon_white_close.svg?raw';
import search from '@/assets/images/search.svg?raw';
import { BackButton } from './back_button';
import css from './bars.module.css';
import type { TextController } from './element/text_controller';
import { TextField } from './element/text_field';
import { Icon } from './icon';

interface Props {
  /** Also part of the search field's hint. */
  title: string;
  /** Address of the picture behind the bar. */
  backgroundImage: string;
  onSearchTap: () => void;
  /** Only set while the resident searches. A search field then replaces the title. */
  searchController?: TextController;
  focusNode?: RefObject<HTMLElement | null>;
  onSubmit: (text: string) => void;
  onCancel: () => void;
}

/** A pinned bar over a picture, with a search that takes the title's place. */
export function ImgBgBackBar(props: Props) {
  const { title, backgroundImage, searchController, onSubmit } = props;
  const ownFocus = useRef<HTMLElement>(null);
  const field = props.focusNode ?? ownFocus;
  const clear = () => {
    searchController?.clear();
    onSubmit('');
    field.current?.focus();
  };
  return (
    <header className={`${css.bar} ${css.tall} ${css.pinned} ${css.picture}`}>
      <img src={backgroundImage} alt="" />
      <BackButton />
      {searchController ? (
        <>
          <div className={css.search}>
            <Icon svg={search} size="20px" color="var(--hint)" />
            <TextField
              controller={searchController}
              focusNode={field}
              hintText={`搜索${title}`}
              actionKey="search"
              onSubmitted={onSubmit}
            />
            <button type="button" className="reach" aria-label="清空" onClick={clear}>
              <Icon svg={close} size="18px" color="var(--hint)" />
            </button>
          </div>
          <button type="button" className={css.cancel} onClick={props.onCancel}>
            取消
          </button>
        </>
      ) : (
        <>
          <h1 className="cut">{title}</h1>
          <button type="button" className={css.find} aria-label="搜索" onClick={props.onSearchTap}>
            <Icon svg={search} size="var(--middle-icon)" />
          </button>
        </>
      )}
    </header>
  );
}
