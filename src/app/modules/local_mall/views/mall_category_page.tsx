import { observer } from 'mobx-react-lite';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { KindStrip } from '@/app/core/widgets/goods/kind_strip';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { MallCategoryController } from '../controllers/mall_category_controller';
import { mallTracker } from '../local_mall_behavior_tracker';
import { ProductList } from '../widgets/product_list';
import { ServiceCategories } from '../widgets/service_categories';
import css from './mall.module.css';

/** The sort orders, with the server's `sortType` for each. 限量优先 sorts by sales. */
const orders = { 距离优先: '1', 好评优先: '3', 限量优先: '2', 底价优先: '4' };

export const MallCategoryPage = () => {
  const isService = useEntry().arg('mode') === 'service';
  return (
    <div className={`screen ${css.page} ${isService ? '' : css.goods}`}>
      <CommonAppBar title="分类" />
      {isService ? <ServiceCategories /> : <Products />}
    </div>
  );
};

const Products = observer(function Products() {
  const { all, chosen, choose, sortType, sort, products } = useController(MallCategoryController);
  return (
    <>
      <KindStrip kinds={all} chosen={chosen} onChoose={choose} />
      <FilterBar
        filters={Object.entries(orders).map(([name, value], id) => ({
          name,
          isOn: value === sortType,
          onTap: () => {
            mallTracker.recordClick('切换筛选条件', { id, name });
            sort(value === sortType ? '0' : value);
          },
        }))}
      />
      <ScrollView className="grow" onRefresh={products.refresh}>
        <ProductList products={products} byShop />
      </ScrollView>
    </>
  );
});
