import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { KindStrip } from '@/app/core/widgets/goods/kind_strip';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { CommonSecondTypeController } from '../controllers/common_second_type_controller';
import { ProductList } from '../widgets/product_list';
import { storeSortFilter } from '../widgets/store_sort_filter';
import css from './mall.module.css';

export const CommonSecondTypePage = observer(function CommonSecondTypePage() {
  const { kinds, chosen, choose, sortType, sort, products } = useController(CommonSecondTypeController).list;
  return (
    <div className={`screen ${css.page} ${css.goods}`}>
      <CommonAppBar title="分类" />
      {kinds.length > 0 && <KindStrip kinds={kinds} chosen={chosen} onChoose={choose} />}
      <FilterBar filters={[storeSortFilter(sortType, sort)]} />
      <ScrollView className="grow" onRefresh={products.refresh}>
        <ProductList products={products} />
      </ScrollView>
    </div>
  );
});
