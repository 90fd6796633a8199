import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Price } from '@/app/core/widgets/goods/price';
import { NetImage } from '@/app/core/widgets/net_image';
import type { GroupbuyModel } from '@/app/data/models/groupbuy/groupbuy';
import { openGroupProduct } from '../open_group_product';
import css from './deal_row.module.css';

interface Props {
  product: GroupbuyModel;
  /** The name of a tap in the usage statistics. */
  action?: string;
  /** Of the picture. */
  size?: number;
  /** Lines under the name. */
  notes: readonly string[];
  /** The usual price, crossed out. */
  oldPrice?: string;
  /** Under the price. */
  promo?: string;
  buy: string;
  /** Makes `buy` a button of its own, so that the statistics can tell it from a tap on the row. */
  onBuy?: () => void;
  /** The picture reaches the edges of the card. */
  isFull?: boolean;
  /** Above the picture, and below. */
  head?: ReactNode;
  foot?: ReactNode;
}

/** A group-buying product, as a row. */
export const DealRow = observer(function DealRow({ product, action, size = 96, notes, ...more }: Props) {
  const { oldPrice, promo, buy, onBuy, isFull, head, foot } = more;
  const { name, isOnSale, displayImage, displayPrice } = product;
  const title = name || (isOnSale ? '秒杀商品' : '商品');
  return (
    <article className={`tile num ${isFull ? css.full : ''}`}>
      <button
        type="button"
        className={`press ${css.whole}`}
        aria-label={`查看${title}`}
        onClick={() => openGroupProduct(product, action)}
      />
      {head}
      <div className={css.body}>
        <NetImage url={displayImage} width={size} height={size} />
        <div className={`grow ${css.text}`}>
          <b className="cut">{title}</b>
          {notes.filter(Boolean).map((note) => (
            <span key={note} className="cut">
              {note}
            </span>
          ))}
          <div className={css.foot}>
            <span className="grow cut">
              <Price text={`¥${displayPrice}`} oldPrice={oldPrice} />
              {promo && <small className="cut">{promo}</small>}
            </span>
            {onBuy ? (
              <button type="button" className={`press ${css.buy}`} onClick={onBuy}>
                {buy}
              </button>
            ) : (
              <span className={css.buy}>{buy}</span>
            )}
          </div>
        </div>
      </div>
      {foot}
    </article>
  );
});
