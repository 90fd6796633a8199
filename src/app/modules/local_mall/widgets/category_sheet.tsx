import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import type { Int64 } from '@/app/core/utils/json_value';
import type { Loaded } from '@/app/core/utils/loaded';
import { RadioIcon } from '@/app/core/widgets/list_row/radio_icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import type { LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import css from './category_sheet.module.css';
import sides from './service_categories.module.css';

interface Choice {
  /** Undefined for all categories. */
  category?: LocalMallChannelModel;
}

/**
 * Asks for a category or subcategory of goods. Resolves with undefined if the sheet is closed without a choice. But if
 * `chosen` is set, going back resets the choice to all categories.
 */
export function askCategory(types: Loaded<LocalMallChannelModel[]>, chosen?: LocalMallChannelModel) {
  const choice = nav.sheet<Choice>(
    (close) => (
      <PickerSheet title="选择品类">
        <LoadedView of={types}>{(all) => <Levels all={all} chosen={chosen} close={close} />}</LoadedView>
      </PickerSheet>
    ),
    { outsideTap: 'closes', className: sides.toEdge },
  );
  const sheet = nav.top;
  if (sheet && chosen) {
    sheet.onBack = () => {
      nav.close(sheet, {});
      return false;
    };
  }
  return choice;
}

interface Props {
  all: readonly LocalMallChannelModel[];
  chosen?: LocalMallChannelModel;
  close: Close<Choice>;
}

const Levels = observer(function Levels({ all, chosen, close }: Props) {
  const [openId, setOpenId] = useState<Int64>(chosen?.parentId || (chosen?.id ?? all[0]?.id ?? 0));
  const open = all.find(({ id }) => id === openId);
  return (
    <div className={sides.sides}>
      <nav>
        <button type="button" aria-pressed={!chosen && !open} onClick={() => close({})}>
          全部
        </button>
        {all.map((category) => (
          <button
            key={String(category.id)}
            type="button"
            aria-pressed={category === open}
            onClick={() => (category.children.length > 0 ? setOpenId(category.id) : close({ category }))}
          >
            {category.name}
          </button>
        ))}
      </nav>
      <div className={css.kinds}>
        {!open?.children.length && <p>暂无子分类</p>}
        {open?.children.map((category) => (
          <button
            key={String(category.id)}
            type="button"
            className="press"
            aria-pressed={category.id === chosen?.id}
            onClick={() => close({ category })}
          >
            <span className="grow">{category.name}</span>
            <RadioIcon selected={category.id === chosen?.id} />
          </button>
        ))}
      </div>
    </div>
  );
});
