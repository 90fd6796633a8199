import { amountText } from '@/app/core/utils/common';
import { readAsPrice } from '../read_aloud';
import css from './detail.module.css';

interface Props {
  /** In yuan. */
  price: number;
  size?: 'small' | 'normal' | 'middle';
  /** The kind of order; 3, an odd job, is paid by the hour. */
  type?: number;
}

export const PriceTag = ({ price, size = 'normal', type = 1 }: Props) => {
  const amount = amountText(price);
  const unit = type === 3 ? '/小时' : '';
  return (
    <p {...readAsPrice(`¥${amount}${unit}`)} className={`num ${css.price}`} data-size={size}>
      <small>¥</small>
      {amount + unit}
    </p>
  );
};
