import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import type { GroupProduct } from '@/app/data/models/group_buying/group_product';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import { openGroupProduct } from '../open_group_product';
import css from './deal_card.module.css';
import { distanceText } from './distance_text';

interface Props {
  product: GroupProduct;
  /** What a tap counts as. */
  action?: string;
}

/** What the estate buys together, as a card beside others. */
export const DealCard = observer(function DealCard({ product, action }: Props) {
  const { name, image, price, arrival, left, sold, isOnSale } = product;
  const distance = distanceText(product);
  return (
    <button type="button" className={`press ${css.deal}`} onClick={() => openGroupProduct(product, action)}>
      <span className={css.picture}>
        <NetImage url={image} width="100%" height="100%" />
        {isOnSale && <i className={css.fast}>秒杀</i>}
      </span>
      <span className={`num ${css.text}`}>
        <span className={`cut-2 ${css.name}`}>{name || '商品'}</span>
        <span className={css.newcomer}>新人优惠</span>
        <span className={css.line}>{arrival && `预计到达时间：${arrival}`}</span>
        <span className={css.pay}>
          <b>
            <small>¥</small>
            {price}
          </b>
          {left > 0 && `剩余${left}件`}
        </span>
        <span className={css.line}>
          {distance && (
            <>
              <Icon svg={pin} color="currentColor" />
              <span>{distance}</span>
            </>
          )}
          已售{sold}件
        </span>
      </span>
    </button>
  );
});

export const Deals = ({ products, action }: { products: readonly GroupProduct[]; action?: string }) => (
  <div className={css.deals}>
    {products.map((product) => (
      <DealCard key={String(product.id)} product={product} action={action} />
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
