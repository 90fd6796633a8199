import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { BackButton } from '@/app/core/widgets/back_button';
import { Price } from '@/app/core/widgets/goods/price';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import type { HomeServiceCategoryModel } from '@/app/data/models/home_service_models';
import { type MallProduct, withSign } from '@/app/data/models/mall_product';
import nearbyTitle from '@/assets/images/hdzq_icon.webp';
import salesTitle from '@/assets/images/thhd_icon.webp';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { goLocalMallProductDetail, goServiceList } from '../open_product';
import { LocationBar } from '../widgets/location_bar';
import { MallBanners } from '../widgets/mall_banners';
import { PlaceButton } from '../widgets/place_button';
import { SearchPill } from '../widgets/search_pill';
import css from './home_service_page.module.css';

/** The entrance to services that people do at the resident's home. */
export const HomeServicePage = observer(function HomeServicePage() {
  const mall = useController(LocalMallLogic);
  const { home, homeServices } = mall;
  const { top, categories, products } = homeServices;
  useEffect(() => {
    home.banners.open();
    top.open();
  }, [home, top]);
  return (
    <div className={`screen ${css.page}`}>
      <header className={css.bar}>
        <BackButton />
        <h1>上门服务</h1>
        <PlaceButton onTap={mall.choosePlace} />
      </header>
      <div className={css.find}>
        <SearchPill hint="请输入服务项目名称" onTap={() => mall.goSearch('3')} />
      </div>
      <ScrollView
        className="grow"
        onRefresh={() => Promise.all([home.banners.refresh(), homeServices.refreshHomeServiceData()])}
      >
        <div className={css.content}>
          <MallBanners banners={home.banners} />
          {/* When the services below fail as well, one word about it is enough. */}
          {!(categories.error && products.error) && (
            <section className={css.box}>
              <LoadedView of={categories} loading={<div className={`bone ${css.kinds}`} />}>
                {(all) => (
                  <IconGrid
                    items={all.map((one) => ({ title: one.name, icon: one.image, id: one.id }))}
                    columns={5}
                    iconSize={40}
                    onTap={({ title, id }) => goServiceList(title, id)}
                  />
                )}
              </LoadedView>
            </section>
          )}
          {top.value && top.value.sales.length > 0 && (
            <section className={css.box}>
              <header className={css.head}>
                <img className={css.title} src={salesTitle} alt="特惠活动" />
                <i>惠</i>
              </header>
              <div className={css.sales}>
                {top.value.sales.slice(0, 4).map((sale, i) => (
                  <SaleCard key={String(sale.id)} sale={sale} isFrom={i % 2 === 0} />
                ))}
              </div>
            </section>
          )}
          <img className={css.title} src={nearbyTitle} alt="活动专区" />
        </div>
        <InfiniteList
          list={products}
          gap="var(--s-3)"
          empty={<EmptyState text="暂无数据" />}
          itemBuilder={(product) => (
            <ProductCard product={ofShop(product)} onTap={() => goLocalMallProductDetail(product)} />
          )}
        />
      </ScrollView>
      <LocationBar />
    </div>
  );
});

/** Here residents compare shops: who does it, they see with the service. */
const ofShop = (product: MallProduct) => ({
  ...product,
  label: '',
  providerName: '',
  subtitle: product.shopName || '澄屿坊店铺',
  score: product.ratingText.replace(/评分|好评(95%)?/, '') || '5.0',
});

const SaleCard = ({ sale, isFrom }: { sale: HomeServiceCategoryModel; isFrom: boolean }) => {
  const { id, parent, name, image, saleImage, price } = sale;
  return (
    <button
      type="button"
      className={`press ${css.sale}`}
      onClick={() => goServiceList(name, parent || id, id)}
    >
      <i>星选</i>
      <span>
        <b className="cut">{name}</b>
        <small>{isFrom && price ? '低至' : '促销'}</small>
        {price && <Price text={withSign(price)} size={17} />}
      </span>
      <NetImage url={saleImage || image} width={62} height={62} />
    </button>
  );
};
