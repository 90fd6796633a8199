import { amountText } from '@/app/core/utils/common';
import css from './detail.module.css';

interface Props {
  /** In yuan. */
  price: number;
  size?: 'small' | 'normal' | 'middle';
  /** The kind of order; 3, an odd job, is paid by the hour. */
  type?: number;
}

export const PriceTag = ({ price, size = 'normal', type = 1 }: Props) => (
  <p className={`num ${css.price}`} data-size={size}>
    <small>¥</small>
    {amountText(price)}
    {type === 3 && '/小时'}
  </p>
);
