import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useController } from '@/app/core/navigation/use_controller';
import { FallbackPicture } from '@/app/core/widgets/fallback_picture';
import { Price } from '@/app/core/widgets/goods/price';
import { ProductCard } from '@/app/core/widgets/goods/product_card';
import { IconGrid } from '@/app/core/widgets/icon_grid';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState } from '@/app/core/widgets/states';
import type { HomeServiceCategoryModel } from '@/app/data/models/home_service_models';
import { type MallProduct, unnamedShop, withSign } from '@/app/data/models/mall_product';
import nearbyTitle from '@/assets/images/nearby_title.webp';
import salesTitle from '@/assets/images/sales_title.webp';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { goLocalMallProductDetail, goServiceList } from '../open_product';
import { BannerTop } from '../widgets/banner_top';
import { LocationBar } from '../widgets/location_bar';
import { serviceIcon } from '../widgets/service_icon';
import css from './home_service_page.module.css';

/** The start page for home services. */
export const HomeServicePage = observer(function HomeServicePage() {
  const { home, homeServices } = useController(LocalMallLogic);
  const { top, categories, products } = homeServices;
  useEffect(() => {
    home.banners.open();
    top.open();
  }, [home, top]);
  return (
    <div className={`screen ${css.page}`}>
      <ScrollView
        className="grow"
        onRefresh={() => Promise.all([home.banners.refresh(), homeServices.refreshHomeServiceData()])}
      >
        <BannerTop
          title="上门服务"
          hint="请输入服务项目名称"
          banners={home.banners}
          height={265}
          isWide
          mallType="3"
        />
        {/* Hidden if both the categories and the products fail to load, so that the page shows only one error. */}
        {!(categories.error && products.error) && (
          <section className={css.kinds} data-on-banner>
            <LoadedView of={categories} loading={<div className={`bone ${css.loading}`} />}>
              {(all) => (
                <IconGrid
                  items={all.map(({ id, name, image }, i) => ({
                    title: name,
                    icon: image,
                    fallback: serviceIcon(i),
                    id,
                  }))}
                  columns={5}
                  iconSize={40}
                  onTap={({ title, id }) => goServiceList(title, id)}
                />
              )}
            </LoadedView>
          </section>
        )}
        {top.isLoading && !top.value && (
          <section className={css.box} data-loading>
            <div className={`bone ${css.coming}`} />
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
                <SaleCard key={String(sale.id)} sale={sale} place={i} />
              ))}
            </div>
          </section>
        )}
        <section className={css.box}>
          <img className={css.title} src={nearbyTitle} alt="活动专区" />
          <InfiniteList
            list={products}
            gap="var(--s-3)"
            empty={<EmptyState text="暂无数据" />}
            itemBuilder={(product) => (
              <ProductCard product={ofShop(product)} onTap={() => goLocalMallProductDetail(product)} />
            )}
          />
        </section>
      </ScrollView>
      <LocationBar />
    </div>
  );
});

/** On this page, the cards show the shop. The person who provides a service is shown on the service's page. */
const ofShop = (product: MallProduct) => ({
  ...product,
  label: '',
  providerName: '',
  subtitle: product.shopName || unnamedShop,
  score: product.ratingText.replace(/评分|好评(95%)?/, '') || '5.0',
});

const SaleCard = ({ sale, place }: { sale: HomeServiceCategoryModel; place: number }) => {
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
        <small>{price.trim() && place % 2 === 0 ? '低至' : '促销'}</small>
        {price && <Price text={withSign(price)} size={17} />}
      </span>
      <FallbackPicture src={saleImage || image} fallback={serviceIcon(place)} />
    </button>
  );
};
