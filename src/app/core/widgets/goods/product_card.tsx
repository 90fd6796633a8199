import { observer } from 'mobx-react-lite';
import type { MallProduct } from '@/app/data/models/mall_product';
import { AppLocationService } from '@/app/data/services/app_location_service';
import pin from '@/assets/images/icon_gray_location.svg?raw';
import { Icon } from '../icon';
import { NetImage } from '../net_image';
import { Stars } from '../stars';
import { Price } from './price';
import css from './product_card.module.css';

type Shown = Pick<MallProduct, 'title' | 'price' | 'image' | 'soldText' | 'distanceText'> &
  Partial<Pick<MallProduct, 'label' | 'oldPrice' | 'subtitle' | 'providerName'>> & {
    /** As "4.8", with its stars. */
    score?: string;
  };

interface Props {
  product: Shown;
  /** Shows how many were sold before the distance, instead of after it. */
  soldFirst?: boolean;
  onTap: () => void;
}

/** A product as a card, for grids. */
export const ProductCard = observer(function ProductCard({ product, soldFirst, onTap }: Props) {
  const { title, price, oldPrice, image, label, score, subtitle, providerName, soldText } = product;
  const distance = AppLocationService.distance(product.distanceText);
  const by = providerName?.trim();
  return (
    <button type="button" className={`press ${css.card}`} onClick={onTap}>
      <span className={css.picture}>
        <NetImage url={image} width="100%" height="var(--picture)" />
        {label && <i>{label}</i>}
      </span>
      <span className={css.text}>
        <span className={`cut-2 ${css.title}`}>
          {title} {by && <small>{by}</small>}
        </span>
        {score && (
          <span className={`num ${css.score}`}>
            {score}
            <Stars value={Number(score)} size={12} />
          </span>
        )}
        {!by && subtitle && <span className={`cut ${css.shop}`}>{subtitle}</span>}
        <Price text={price} oldPrice={oldPrice} />
        <span className={`num ${css.foot}`}>
          {!soldFirst && (
            <span>
              <Icon svg={pin} color="currentColor" />
              {distance || '--'}
            </span>
          )}
          <span className="cut">{soldText}</span>
          {soldFirst && <span>{distance}</span>}
        </span>
      </span>
    </button>
  );
});
