import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import { Yuan } from '@/app/core/widgets/yuan';
import type { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import { openGroupProduct } from '../open_group_product';
import { displayDistance } from './display_distance';
import css from './groupbuy_product_card.module.css';

interface Props {
  product: GroupbuyModel;
  /** The name of a tap in the usage statistics. */
  action?: string;
}

/** A group-buying product, as a card in a grid. */
const GroupbuyProductCard = observer(function GroupbuyProductCard({ product, action }: Props) {
  const { displayPrice, arrivalDateStr, remainNum, isOnSale } = product;
  return (
    <Card product={product} action={action} corner={isOnSale && <i className={css.fast}>秒杀</i>}>
      <span className={css.newcomer}>新人优惠</span>
      <span className={css.line}>{arrivalDateStr && `预计到达时间：${arrivalDateStr}`}</span>
      <Pay price={displayPrice}>{remainNum > 0 && `剩余${remainNum}件`}</Pay>
      <Place product={product} />
    </Card>
  );
});

/** The card on the page of a category. It shows the range of prices. */
export const GroupbuyCategoryCard = observer(function GroupbuyCategoryCard({ product }: Props) {
  const { salePriceRange, displayPrice, remainNum } = product;
  return (
    <Card product={product} corner={<i className={css.kind}>社区团购</i>}>
      <Pay price={salePriceRange || displayPrice}>{`剩余${remainNum > 0 ? remainNum : '不限'}件`}</Pay>
      <Place product={product} unknown="--" />
    </Card>
  );
});

interface CardProps extends Props {
  corner: ReactNode;
  children: ReactNode;
}

const Card = ({ product, action, corner, children }: CardProps) => (
  <button type="button" className={`press ${css.deal}`} onClick={() => openGroupProduct(product, action)}>
    <span className={css.picture}>
      <NetImage url={product.displayImage} width="100%" height="100%" />
      {corner}
    </span>
    <span className={`num ${css.text}`}>
      <span className={`cut-2 ${css.name}`}>{product.name || '商品'}</span>
      {children}
    </span>
  </button>
);

const Pay = ({ price, children }: { price: string; children: ReactNode }) => (
  <span className={css.pay}>
    <Yuan amount={price} />
    {children}
  </span>
);

const Place = observer(function Place({ product, unknown = '' }: Props & { unknown?: string }) {
  const distance = displayDistance(product) || unknown;
  return (
    <span className={css.line}>
      {distance && (
        <>
          <Icon svg={pin} color="currentColor" />
          <span>{distance}</span>
        </>
      )}
      已售{product.sales}件
    </span>
  );
});

export const Deals = ({ products, action }: { products: readonly GroupbuyModel[]; action?: string }) => (
  <div className={css.deals}>
    {products.map((product) => (
      <GroupbuyProductCard key={String(product.id)} product={product} action={action} />
    ))}
  </div>
);

export const DealPlaceholder = ({ count = 2 }: { count?: number }) => (
  <div className={css.deals} role="progressbar" aria-label="加载中">
    {Array.from({ length: count }, (_, card) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the cards are all alike
      <i key={card} className={`bone ${css.bone}`} />
    ))}
  </div>
);
