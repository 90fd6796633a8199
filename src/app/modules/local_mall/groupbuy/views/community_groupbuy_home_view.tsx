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
import type { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import { formatSold } from '@/app/data/models/mall_product';
import { mallTracker } from '../../local_mall_behavior_tracker';
import { CommunityGroupbuyHomeController } from '../controllers/community_groupbuy_home_controller';
import { openGroupProduct } from '../open_group_product';
import { DealRow } from '../widgets/deal_row';
import { displayDistance } from '../widgets/display_distance';
import css from './community_groupbuy_home_view.module.css';

export const CommunityGroupbuyHomeView = observer(function CommunityGroupbuyHomeView() {
  const {
    searchController,
    onSearchTap,
    featuredItems,
    kinds,
    selectedIndex,
    onTabChanged,
    goodsItems,
    startOver,
    refreshData,
  } = useController(CommunityGroupbuyHomeController);
  return (
    <div className={`screen ${css.page}`}>
      <h1 className="visually-hidden">社区团购</h1>
      <header className={css.bar}>
        <BackButton />
        <PlaceButton
          className={css.place}
          onChosen={({ poiName: name }) => {
            mallTracker.recordClick('切换商圈定位', { name });
            startOver();
          }}
        />
        <div>
          <SearchLine controller={searchController} hintText="请搜索商品" onSearch={onSearchTap} />
        </div>
      </header>
      <ScrollView className="grow" onRefresh={refreshData}>
        {!featuredItems.value && featuredItems.isLoading && <div className={`bone ${css.coming}`} />}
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
                <span className="cut">
                  {product.name || '商品'}　{product.displayLabel || product.displayStoreName}
                </span>
                <Price text={`¥${product.displayPrice}`} size={14} />
                <i>抢</i>
              </button>
            ))}
          </section>
        )}
        <Tabs words={kinds.map(({ name }) => name.trim())} chosen={selectedIndex} onChoose={onTabChanged} />
        <InfiniteList
          list={goodsItems}
          columns={1}
          empty={<EmptyState text="暂无商品" />}
          errorTexts={{ title: '商品列表加载失败' }}
          itemBuilder={(product) => <Goods product={product} />}
        />
      </ScrollView>
    </div>
  );
});

const Goods = observer(function Goods({ product }: { product: GroupbuyModel }) {
  const { sales, score, displayStoreName, displayLabel } = product;
  const praise = Math.round(score <= 5 ? score * 20 : score);
  return (
    <DealRow
      product={product}
      size={110}
      isFull
      notes={[
        [formatSold(sales), praise > 0 && `${praise}%好评`].filter(Boolean).join('　'),
        [displayDistance(product), displayStoreName].filter(Boolean).join('　'),
      ]}
      promo={displayLabel || '限时优惠'}
      buy="立即抢"
      onBuy={() => {
        mallTracker.recordClick('立即抢购团购商品', product);
        openGroupProduct(product);
      }}
    />
  );
});
