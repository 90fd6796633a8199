import { observer } from 'mobx-react-lite';
import { nav } from '@/app/core/navigation/navigator';
import { useController } from '@/app/core/navigation/use_controller';
import { toastMissing } from '@/app/core/utils/toast_missing';
import { Block, BlockRow } from '@/app/core/widgets/block';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { CommonAppBar } from '@/app/core/widgets/common_app_bar';
import { AskButton } from '@/app/core/widgets/goods/ask_button';
import { ProductSummary } from '@/app/core/widgets/goods/product_summary';
import { ReviewItem } from '@/app/core/widgets/goods/review_item';
import { Icon } from '@/app/core/widgets/icon';
import { LoadedView } from '@/app/core/widgets/loaded_view';
import { NetImage } from '@/app/core/widgets/net_image';
import { ScrollView } from '@/app/core/widgets/scroll_view';
import { Stars } from '@/app/core/widgets/stars';
import { EmptyState, LoadingState } from '@/app/core/widgets/states';
import { toast } from '@/app/core/widgets/toast';
import { withSign } from '@/app/data/models/mall_product';
import type { LocalMallShopDetailModel } from '@/app/data/models/mall_shop_models';
import down from '@/assets/images/arrow_down.svg?raw';
import arrow from '@/assets/images/arrow_right.svg?raw';
import collect from '@/assets/images/collect_icon_d.svg?raw';
import collected from '@/assets/images/collect_icon_s.svg?raw';
import way from '@/assets/images/community_groupbuy_navigate.svg?raw';
import phone from '@/assets/images/phone_line.svg?raw';
import share from '@/assets/images/share_icon.svg?raw';
import { MallShopDetailController } from '../controllers/mall_shop_detail_controller';
import { shareShop } from '../widgets/shop_share_sheet';
import css from './mall_shop_detail_page.module.css';

export const MallShopDetailPage = observer(function MallShopDetailPage() {
  const page = useController(MallShopDetailController);
  const { shop, toggleMallShopCollect } = page;
  const isCollected = shop.value?.isCollected ?? false;
  return (
    <div className={`screen ${css.page}`}>
      <CommonAppBar
        title="店家详情"
        actions={
          <>
            <button
              type="button"
              aria-label="收藏"
              aria-pressed={isCollected}
              onClick={() => toggleMallShopCollect()}
            >
              <Icon svg={isCollected ? collected : collect} size={22} />
            </button>
            <button
              type="button"
              aria-label="分享"
              onClick={() => (shop.value ? shareShop(shop.value) : toastMissing(shop, '店家信息'))}
            >
              <Icon svg={share} size={22} />
            </button>
          </>
        }
      />
      <ScrollView className="grow" onRefresh={shop.refresh}>
        <LoadedView
          of={shop}
          loading={<LoadingState shape="cards" />}
          errorTexts={{ title: '获取店家详情失败' }}
        >
          {(value) => (
            <>
              <About shop={value} />
              <Products shop={value} />
              <Reviews shop={value} />
            </>
          )}
        </LoadedView>
      </ScrollView>
    </div>
  );
});

const About = ({ shop }: { shop: LocalMallShopDetailModel }) => {
  const { openMallShopMap, callMerchant } = useController(MallShopDetailController);
  const { name, logo, score, reviewCount, businessHours, licences, displayAddress, discounts } = shop;
  return (
    <>
      <Block>
        <div className={css.about}>
          <NetImage url={logo} width={88} height={88} />
          <div className="grow">
            <h2 className="cut">{name}</h2>
            <p className="num">
              <Stars value={score} size={14} />
              {score.toFixed(1)}
              <small>({reviewCount}人评价)</small>
            </p>
          </div>
        </div>
        <BlockRow label="营业时间" value={businessHours || '暂无'}>
          {licences && (
            <button
              type="button"
              className={`reach ${css.licences}`}
              onClick={() =>
                licences.length > 0
                  ? nav.push('/mall/store-qualification', { images: licences })
                  : toast('暂无营业资质')
              }
            >
              查看资质
              <Icon svg={arrow} size={14} color="currentColor" />
            </button>
          )}
        </BlockRow>
        <div className={css.where}>
          <span className="grow cut-2">{displayAddress || '暂无地址'}</span>
          <AskButton icon={way} text="导航" onTap={() => openMallShopMap(shop)} />
          <AskButton icon={phone} text="联系电话" onTap={() => callMerchant(shop)} />
        </div>
      </Block>
      {discounts.length > 0 && (
        <Block>
          <div className={css.counter}>
            <b>优惠买单</b>
            <p className="grow">{discounts.map(({ label }) => label && <span key={label}>{label}</span>)}</p>
            <div>
              <PrimaryBtn
                text="买单"
                size="low"
                look="buy"
                onTap={() => nav.push('/mall/discount-buy', { shop })}
              />
            </div>
          </div>
        </Block>
      )}
    </>
  );
};

const Products = observer(function Products({ shop: { products } }: { shop: LocalMallShopDetailModel }) {
  const { showsAll, showAll, openProduct } = useController(MallShopDetailController);
  const shown = showsAll ? products : products.slice(0, 2);
  return (
    <Block title="到店套餐">
      {shown.map((product) => (
        <button
          key={String(product.id)}
          type="button"
          className={`press ${css.product}`}
          onClick={() => openProduct(product)}
        >
          <ProductSummary
            image={product.pictures[0] ?? ''}
            title={product.name}
            notes={[product.hours && `可消费时间：${product.hours}`]}
            price={withSign(product.salePrice)}
            oldPrice={product.listPrice}
            count={<span className={`btn low ${css.buy}`}>立即抢购</span>}
          />
        </button>
      ))}
      {products.length === 0 && <EmptyState text="暂无爆品" />}
      {shown.length < products.length && (
        <button type="button" className={css.more} onClick={showAll}>
          更多套餐
          <Icon svg={down} size={14} color="currentColor" />
        </button>
      )}
    </Block>
  );
});

const Reviews = ({ shop }: { shop: LocalMallShopDetailModel }) => {
  const { id: tenantId, score, taste, service, surroundings, commentLabels, reviews, reviewCount } = shop;
  // Also true for "99+".
  const hasMore = !(Number(reviewCount) <= 2);
  const openAll = () => nav.push('/mall/shop-comments', { tenantId });
  const scores = { 总体: score, 口味: taste, 服务: service, 环境: surroundings };
  return (
    <Block
      title={`评价(${reviewCount})`}
      action={
        hasMore && (
          <button type="button" className={`reach ${css.all}`} onClick={openAll}>
            更多评价
            <Icon svg={arrow} size={14} color="currentColor" />
          </button>
        )
      }
    >
      <div className={`num ${css.scores}`}>
        <b>{score.toFixed(1)}</b>
        <span className="grow">
          整体评价
          <Stars value={score} size={13} />
        </span>
        {Object.entries(scores).map(([name, value]) => (
          <span key={name}>
            {name}
            <em>{value.toFixed(1)}</em>
          </span>
        ))}
      </div>
      <p className={css.labels}>
        {commentLabels.map((label) => (
          <span key={label}>{label}</span>
        ))}
      </p>
      {reviews.slice(0, 3).map((review) => (
        <ReviewItem key={String(review.id)} {...review} text={review.text || '用户未填写评价内容'} />
      ))}
      {reviews.length === 0 && <EmptyState text="暂无评论" />}
      {hasMore && (
        <button type="button" className={css.more} onClick={openAll}>
          更多评价
        </button>
      )}
    </Block>
  );
};
