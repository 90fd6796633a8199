import type { FilterWord } from '@/app/core/widgets/filter_bar';
import { askOption } from '@/app/core/widgets/option_sheet';
import { storeSorts } from '../controllers/store_group_buy_logic';

/** The sort order for products of shops, as a filter in a `FilterBar`. */
export const storeSortFilter = (chosen: string, onChoose: (sortType: string) => void): FilterWord => ({
  name: storeSorts.find(({ value }) => value === chosen)?.label ?? '智能排序',
  isOn: chosen !== '0',
  hasArrow: true,
  onTap: async () => {
    const value = await askOption({ title: '请选择排序类型', options: storeSorts, chosen });
    if (value) onChoose(value);
  },
});
