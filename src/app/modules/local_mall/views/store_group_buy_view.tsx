import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { toast } from '@/app/core/widgets/toast';
import type { LocalMallBannerModel, LocalMallChannelModel } from '@/app/data/models/local_mall_api';
import { mallProduct } from '@/app/data/models/mall_product';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { GroupbuyCategorySection } from '../groupbuy/widgets/groupbuy_category_section';
import { goLocalMallProductDetail } from '../open_product';
import { BannerTop } from '../widgets/banner_top';
import { askCategory } from '../widgets/category_sheet';
import { ProductList } from '../widgets/product_list';
import { storeSortFilter } from '../widgets/store_sort_filter';
import mall from './mall.module.css';
import css from './store_group_buy_view.module.css';

/** `isOwn`: the category is one of this page's, not of the mall's tab, which has none with subcategories. */
function openCategory(category: LocalMallChannelModel | undefined, isOwn: boolean) {
  if (!category) return nav.push('/mall/common-first-type', { title: '全部分类', mallType: '2' });
  const { id: firstTypeId, name: title, children } = category;
  if (isOwn && children.length === 0) return toast('该类别下未绑定商品');
  return nav.push('/mall/common-second-type', { firstTypeId, title, mallType: '2' });
}

const openBanner = ({ productId, title, url, activityId }: LocalMallBannerModel) =>
  goLocalMallProductDetail(
    mallProduct({ kind: 'mall', productId, title, image: url, actionId: String(activityId || '') }),
  );

/** 到店团购: products of shops nearby, to be used at the shop. */
export const StoreGroupBuyView = observer(function StoreGroupBuyView() {
  const { home, storeGroup } = useController(LocalMallLogic);
  const { types, categories, category, sortType, products } = storeGroup;
  useEffect(() => {
    home.banners.open();
    storeGroup.openCategories();
    // There may be some by now.
    if (products.isEmpty) products.reload();
  }, [home, storeGroup, products]);
  const chooseCategory = async () => {
    const choice = await askCategory(categories, category);
    if (choice) storeGroup.chooseCategory(choice.category);
  };
  const refresh = () => Promise.all([home.banners.refresh(), categories.refresh(), products.refresh()]);
  return (
    <div className={`screen ${mall.page}`}>
      <ScrollView className="grow" onRefresh={refresh}>
        <BannerTop
          title="到店团购"
          banners={home.banners}
          onTap={openBanner}
          height={265}
          isWide
          mallType="2"
        />
        <div data-on-banner>
          <GroupbuyCategorySection
            categories={categories}
            onTap={(chosen) => openCategory(chosen, !!types.value?.length)}
          />
        </div>
        <div className={css.filters}>
          <FilterBar
            filters={[
              {
                name: category?.name ?? '全部品类',
                isOn: category !== undefined,
                onTap: chooseCategory,
                hasArrow: true,
              },
              storeSortFilter(sortType, storeGroup.selectStoreGroupSort),
            ]}
          />
        </div>
        <ProductList products={products} empty="暂无团购商品" />
      </ScrollView>
    </div>
  );
});
