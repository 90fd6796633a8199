import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { Icon } from '@/app/core/widgets/icon';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import cross from '@/assets/images/icon_white_close.svg?raw';
import css from './category_sheet.module.css';

interface Props<T> {
  names: readonly T[];
  chosen?: T;
}

/** Lets the resident choose the category of a post; resolves with undefined when the sheet is closed without 确定. */
export const showReleaseContentCategoryPicker = <T extends string>(props: Props<T>) =>
  nav.sheet<T>((close) => <CategorySheet {...props} close={close} />, { pullable: false });

function CategorySheet<T extends string>({ names, chosen, close }: Props<T> & { close: Close<T> }) {
  const [name, setName] = useState(chosen);
  return (
    <div className={css.sheet}>
      <header>
        <h2>选择内容分类</h2>
        <button type="button" className="reach" aria-label="关闭" onClick={() => close()}>
          <Icon svg={cross} color="var(--ink-3)" size={20} />
        </button>
      </header>
      <div className={css.names}>
        {names.map((one) => (
          <button key={one} type="button" aria-pressed={one === name} onClick={() => setName(one)}>
            {one}
            {one === name && <RadioIcon selected />}
          </button>
        ))}
      </div>
      <PrimaryBtn size="big" text="确定" onTap={name && (() => close(name))} />
    </div>
  );
}
