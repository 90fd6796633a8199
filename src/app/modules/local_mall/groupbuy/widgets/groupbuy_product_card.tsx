import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import type { GroupbuyModel } from '@/app/data/models/community/groupbuy';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import { openGroupProduct } from '../open_group_product';
import { displayDistance } from './display_distance';
import css from './groupbuy_product_card.module.css';

interface Props {
  product: GroupbuyModel;
  /** What a tap counts as. */
  action?: string;
}

/** What the estate buys together, as a card beside others. */
export const GroupbuyProductCard = observer(function DealCard({ product, action }: Props) {
  const { name, displayImage, displayPrice, arrivalDateStr, remainNum, sales, isOnSale } = product;
  const distance = displayDistance(product);
  return (
    <button type="button" className={`press ${css.deal}`} onClick={() => openGroupProduct(product, action)}>
      <span className={css.picture}>
        <NetImage url={displayImage} width="100%" height="100%" />
        {isOnSale && <i className={css.fast}>秒杀</i>}
      </span>
      <span className={`num ${css.text}`}>
        <span className={`cut-2 ${css.name}`}>{name || '商品'}</span>
        <span className={css.newcomer}>新人优惠</span>
        <span className={css.line}>{arrivalDateStr && `预计到达时间：${arrivalDateStr}`}</span>
        <span className={css.pay}>
          <b>
            <small>¥</small>
            {displayPrice}
          </b>
          {remainNum > 0 && `剩余${remainNum}件`}
        </span>
        <span className={css.line}>
          {distance && (
            <>
              <Icon svg={pin} color="currentColor" />
              <span>{distance}</span>
            </>
          )}
          已售{sales}件
        </span>
      </span>
    </button>
  );
});

export const Deals = ({ products, action }: { products: readonly GroupbuyModel[]; action?: string }) => (
  <div className={css.deals}>
    {products.map((product) => (
      <GroupbuyProductCard key={String(product.id)} product={product} action={action} />
    ))}
  </div>
);

export const DealBones = ({ count = 2 }: { count?: number }) => (
  <div className={css.deals} role="progressbar" aria-label="加载中">
    {Array.from({ length: count }, (_, card) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the cards are all alike
      <i key={card} className={`bone ${css.bone}`} />
    ))}
  </div>
);
