import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { Block } from '@/app/core/widgets/block';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { KindStrip } from '@/app/core/widgets/goods/kind_strip';
import { Icon } from '@/app/core/widgets/icon';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { askOption } from '@/app/core/widgets/option_sheet';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import arrow from '@/assets/images/arrow_down.svg?raw';
import page from '../../views/mall.module.css';
import {
  groupCategorySorts,
  LocalMallGroupbuyCategoryController,
} from '../controllers/local_mall_groupbuy_category_controller';
import { GroupbuyIndexEmptyState } from '../widgets/groupbuy_index_empty_state';
import { DealPlaceholder, GroupbuyCategoryCard } from '../widgets/groupbuy_product_card';
import css from './local_mall_groupbuy_category_view.module.css';

export const LocalMallGroupbuyCategoryView = () => {
  const { isAllMode, className } = useController(LocalMallGroupbuyCategoryController);
  return (
    <div className={`screen ${page.page} ${css.page}`}>
      <CommonAppBar title={className} />
      {isAllMode ? <Overview /> : <Products />}
    </div>
  );
};

const Overview = observer(function Overview() {
  const { categories, onOverviewCategoryTap } = useController(LocalMallGroupbuyCategoryController);
  return (
    <ScrollView className="grow" onRefresh={categories.refresh}>
      <LoadedView of={categories} errorTexts={{ title: '分类加载失败', retryText: '重新加载' }}>
        {(all) => {
          const filled = all.filter(({ children }) => children.length > 0);
          if (filled.length === 0) return <EmptyState text="暂无分类" />;
          return filled.map((category) => (
            <Block key={String(category.id)} title={category.name} className={css.kind}>
              <IconGrid
                items={category.children.map((kind) => ({
                  title: kind.name || '分类',
                  icon: kind.image,
                  kind,
                }))}
                columns={5}
                iconSize={45}
                onTap={({ kind }) => onOverviewCategoryTap(category, kind)}
              />
            </Block>
          ));
        }}
      </LoadedView>
    </ScrollView>
  );
});

const Products = observer(function Products() {
  const { list, onChildCategoryTap, onSortTap } = useController(LocalMallGroupbuyCategoryController);
  const { kinds, chosen, sortType, products } = list;
  const name = groupCategorySorts.find(({ value }) => value === sortType)?.label ?? '';
  const chooseSort = async () => {
    const value = await askOption({
      title: '请选择排序类型',
      options: groupCategorySorts,
      chosen: sortType,
    });
    if (value) onSortTap(value);
  };
  return (
    <>
      {kinds.length > 0 && <KindStrip kinds={kinds} chosen={chosen} onChoose={onChildCategoryTap} />}
      <button type="button" className={css.sort} onClick={chooseSort}>
        <span>
          {name}
          <Icon svg={arrow} color="currentColor" />
        </span>
      </button>
      <ScrollView className="grow" onRefresh={products.refresh}>
        <InfiniteList
          list={products}
          loading={<DealPlaceholder count={4} />}
          empty={<GroupbuyIndexEmptyState message="暂无商品" onRetry={products.refresh} />}
          errorTexts={{ title: '商品列表加载失败', retryText: '重新加载' }}
          itemBuilder={(product) => <GroupbuyCategoryCard product={product} />}
        />
      </ScrollView>
    </>
  );
});
