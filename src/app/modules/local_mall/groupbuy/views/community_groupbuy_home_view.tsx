import { observer } from 'mobx-react-lite';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { SearchLine } from '@/app/core/widgets/element/search_line';
import { Price } from '@/app/core/widgets/goods/price';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { NetImage } from '@/app/core/widgets/net_image';
import { PlaceButton } from '@/app/core/widgets/place_button';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import { CommunityGroupbuyHomeController } from '../controllers/community_groupbuy_home_controller';
import { openGroupProduct } from '../open_group_product';
import { DealRow } from '../widgets/deal_row';
import css from './community_groupbuy_home_view.module.css';

export const CommunityGroupbuyHomeView = observer(function GroupHomeView() {
  const {
    searchController,
    onSearchTap,
    featuredItems,
    kinds,
    selectedIndex,
    onTabChanged,
    goodsItems,
    refreshData,
  } = useController(CommunityGroupbuyHomeController);
  return (
    <div className={`screen ${css.page}`}>
      <header className={css.bar}>
        <BackButton />
        <PlaceButton className={css.place} />
        <div>
          <SearchLine controller={searchController} hintText="请搜索商品" onSearch={onSearchTap} />
        </div>
      </header>
      <ScrollView className="grow" onRefresh={refreshData}>
        {featuredItems.value && featuredItems.value.length > 0 && (
          <section className={css.best} aria-label="爆款">
            {featuredItems.value.map((product) => (
              <button
                key={String(product.id)}
                type="button"
                className="press"
                onClick={() => openGroupProduct(product)}
              >
                <NetImage url={product.displayImage} width="100%" height={105} />
                <span className="cut">{product.name || '商品'}</span>
                <Price text={`¥${product.displayPrice}`} size={16} />
              </button>
            ))}
          </section>
        )}
        <Tabs words={kinds.map(({ name }) => name.trim())} chosen={selectedIndex} onChoose={onTabChanged} />
        <InfiniteList
          list={goodsItems}
          columns={1}
          empty={<EmptyState text="暂无商品" />}
          itemBuilder={(product) => <DealRow product={product} action="立即抢购团购商品" buy="立即抢" />}
        />
      </ScrollView>
    </div>
  );
});
