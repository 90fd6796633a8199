import type { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { RadioIcon } from '../list_row/radio_icon';
import css from './coupon_card.module.css';

interface Props {
  coupon: LocalMallCouponModel;
  isChosen?: boolean;
  onTap: () => void;
}

/** A coupon: its value, what it is for, and whether it can be used yet. */
export const CouponCard = ({ coupon, isChosen = false, onTap }: Props) => {
  const { productName, tenantName, dateText, amountText, unitText, isPercent, canUse } = coupon;
  return (
    <button
      type="button"
      className={`press ${css.coupon}`}
      aria-pressed={isChosen}
      data-shut={!canUse || undefined}
      onClick={onTap}
    >
      <span className={`num ${css.worth}`}>
        <b data-length={Math.min(amountText.length, 5)}>
          {!isPercent && <small>¥</small>}
          {amountText}
          <i>{unitText}</i>
        </b>
      </span>
      <span className="grow">
        <b className="cut">{productName}</b>
        {[tenantName, dateText].filter(Boolean).map((line) => (
          <small key={line} className="num cut">
            {line}
          </small>
        ))}
      </span>
      {isChosen ? <RadioIcon selected /> : <span className={css.use}>{canUse ? '立即使用' : '未开始'}</span>}
    </button>
  );
};
