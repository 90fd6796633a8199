import { observer } from 'mobx-react-lite';
import { useController, useEntry } from '@/app/core/navigation/use_controller';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { KindStrip } from '@/app/core/widgets/goods/kind_strip';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { MallCategoryController } from '../controllers/mall_category_controller';
import { openProduct } from '../open_product';
import { ServiceCategories } from '../widgets/service_categories';
import css from './mall.module.css';

/** What the words order by, as the server counts it. */
const orders = { 距离优先: '1', 好评优先: '3', 销量优先: '2', 底价优先: '4' };

export const MallCategoryPage = () => {
  const isService = useEntry().arg('mode') === 'service';
  return (
    <div className={`screen ${css.page}`}>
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
        filters={Object.entries(orders).map(([name, value]) => ({
          name,
          isOn: value === sortType,
          onTap: () => sort(value === sortType ? '0' : value),
        }))}
      />
      <ScrollView className="grow" onRefresh={products.refresh}>
        <InfiniteList
          list={products}
          gap="var(--s-3)"
          empty={<EmptyState text="暂无数据" />}
          itemBuilder={(product) => <ProductCard product={product} onTap={() => openProduct(product)} />}
        />
      </ScrollView>
    </>
  );
});
