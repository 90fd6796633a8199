import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { Carousel } from '@/app/core/widgets/carousel';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { FilterBar } from '@/app/core/widgets/filter_bar';
import { ReviewFilter, ReviewItem } from '@/app/core/widgets/goods/review_item';
import { InfiniteList } from '@/app/core/widgets/infinite_list';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { Tabs } from '@/app/core/widgets/tabs';
import type {
  HomeServiceShopModel,
  HomeServiceShopTechnicianModel,
} from '@/app/data/models/home_service_models';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { StoreDetailController } from '../controllers/store_detail_controller';
import { ProductList } from '../widgets/product_list';
import { reviewKinds } from '../widgets/review_kinds';
import css from './store_detail_page.module.css';

const words = ['服务人员', '全部服务', '用户评价', '店铺资质'];

export const StoreDetailPage = observer(function StoreDetailPage() {
  const store = useController(StoreDetailController);
  const { shop, technicians, homeServiceShopTab: tab } = store;
  const pictures = shop.value?.pictures ?? [];
  // A shop without technicians has no tab for them.
  const first = technicians.isEmpty ? 1 : 0;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar title={shop.value?.name ?? '店铺首页'} />
      <ScrollView className="grow" onRefresh={store.refresh}>
        <div className={css.pictures}>
          {pictures.length > 0 && (
            <Carousel>
              {pictures.map((picture) => (
                <NetImage key={picture} url={picture} width="100%" height={228} />
              ))}
            </Carousel>
          )}
        </div>
        <div className={css.tabs}>
          <Tabs
            words={words.slice(first)}
            chosen={tab - first}
            onChoose={(chosen) => store.chooseTab(chosen + first)}
          />
        </div>
        {[Technicians, Services, Reviews, Licences].map((Tab, i) => i === tab && <Tab key={words[i]} />)}
      </ScrollView>
    </div>
  );
});

const Technicians = observer(function Technicians() {
  const { technicians } = useController(StoreDetailController);
  return (
    <InfiniteList
      list={technicians}
      gap="var(--s-3)"
      empty={<EmptyState text="暂无服务人员" />}
      itemBuilder={(one) => <TechnicianCard technician={one} />}
    />
  );
});

const TechnicianCard = observer(function TechnicianCard({
  technician: { image, name, productName, distance },
}: {
  technician: HomeServiceShopTechnicianModel;
}) {
  return (
    <article className={css.technician}>
      <NetImage url={image} width="100%" height={138} />
      <b className="cut">{name}</b>
      <span className="cut">{productName}</span>
      <span className="num">{AppLocationService.distance(distance) || '距离未知'}</span>
    </article>
  );
});

const Services = observer(function Services() {
  const { services, types, typeId, selectHomeServiceShopServiceType } = useController(StoreDetailController);
  const options = [{ id: 0 as number | bigint, name: '全部' }, ...(types.value ?? [])];
  return (
    <>
      <FilterBar
        filters={[
          {
            name: '全部',
            options: options.map(({ id, name }) => ({ value: id, label: name })),
            chosen: typeId,
            onChoose: selectHomeServiceShopServiceType,
          },
        ]}
      />
      <ProductList products={services} empty="暂无服务" />
    </>
  );
});

const Reviews = observer(function Reviews() {
  const { shop, reviews, reviewType, selectHomeServiceShopCommentType } =
    useController(StoreDetailController);
  return (
    <Block>
      <ReviewFilter
        kinds={reviewKinds(shop.value?.reviewCounts)}
        chosen={reviewType}
        onChoose={selectHomeServiceShopCommentType}
      />
      <InfiniteList
        list={reviews}
        columns={1}
        gap={0}
        empty={<EmptyState text="暂无评价" />}
        itemBuilder={(review) => <ReviewItem {...review} />}
      />
    </Block>
  );
});

const Licences = observer(function Licences() {
  const { shop } = useController(StoreDetailController);
  return (
    <LoadedView of={shop} loading={<LoadingState />} errorTexts={{ title: '暂无店铺信息' }}>
      {(value) => <About shop={value} />}
    </LoadedView>
  );
});

const About = ({ shop }: { shop: HomeServiceShopModel }) => {
  const { logo, name, licence, serviceCount, acceptance, introduction, address } = shop;
  return (
    <>
      <Block>
        <div className={css.name}>
          {logo && <NetImage url={logo} width={42} height={42} />}
          <b className="grow cut">{name}</b>
          {licence && <span className="tag">已认证</span>}
        </div>
        <dl className={`num ${css.figures}`}>
          <div>
            <dd>{serviceCount}</dd>
            <dt>服务次数</dt>
          </div>
          <div>
            <dd>{!acceptance || acceptance === '0' ? '97' : acceptance}%</dd>
            <dt>接单率</dt>
          </div>
        </dl>
        {licence && (
          <BlockRow
            label="营业资质"
            onTap={() => nav.push('/mall/store-qualification', { images: [licence] })}
          />
        )}
      </Block>
      <Block title="商家简介">
        <p className={css.story}>{introduction || '暂无简介'}</p>
        {address && <p className={css.address}>{address}</p>}
      </Block>
    </>
  );
};
