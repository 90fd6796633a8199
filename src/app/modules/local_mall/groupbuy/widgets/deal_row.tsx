import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { yuanText } from '@/app/core/payment/money';
import { Countdown, clockText } from '@/app/core/utils/countdown';
import { readDate } from '@/app/core/utils/readers';
import { Price } from '@/app/core/widgets/goods/price';
import { NetImage } from '@/app/core/widgets/net_image';
import type { GroupbuyModel } from '@/app/data/models/community/groupbuy';
import { formatSold } from '@/app/data/models/mall_product';
import { clock } from '@/platform/clock';
import { openGroupProduct } from '../open_group_product';
import css from './deal_row.module.css';
import { displayDistance } from './display_distance';

interface Props {
  product: GroupbuyModel;
  /** What a tap counts as. */
  action: string;
  buy: string;
}

/** What the estate buys together, as a row; a flash sale says how long it lasts. */
export const DealRow = observer(function DealRow({ product, action, buy }: Props) {
  const {
    name,
    displayImage,
    displayPrice,
    usualYuan,
    arrivalDateStr,
    sales,
    score,
    displayStoreName,
    displayLabel,
    isOnSale,
    endTime,
  } = product;
  const old = isOnSale && usualYuan > 0 ? yuanText(Math.round(usualYuan * 100)) : '';
  const distance = displayDistance(product);
  return (
    <button type="button" className="press tile" onClick={() => openGroupProduct(product, action)}>
      {isOnSale && (
        <span className={`num ${css.head}`}>
          <b className="grow cut">{displayStoreName || '自提点'}</b>
          <Remaining endTime={endTime} />
          {distance}
        </span>
      )}
      <span className={css.body}>
        <NetImage url={displayImage} width={96} height={96} />
        <span className={`grow num ${css.text}`}>
          <b className="cut">{name || '商品'}</b>
          <span className="cut">
            {[formatSold(sales), score > 0 && `${Math.round(score <= 5 ? score * 20 : score)}%好评`]
              .filter(Boolean)
              .join('　')}
          </span>
          <span className="cut">
            {isOnSale
              ? arrivalDateStr && `预计到达时间：${arrivalDateStr}`
              : [distance, displayStoreName].filter(Boolean).join('　') || displayLabel}
          </span>
          <span className={css.foot}>
            <Price text={`¥${displayPrice}`} old={old} />
            <span className={css.buy}>{buy}</span>
          </span>
        </span>
      </span>
    </button>
  );
});

const Remaining = observer(function Remaining({ endTime }: { endTime: string }) {
  const [countdown] = useState(() => new Countdown());
  useEffect(() => {
    const end = readDate(endTime);
    if (end) countdown.start((end.getTime() - clock.now()) / 1000);
    return countdown.stop;
  }, [countdown, endTime]);
  return (
    <span className={css.clock}>
      <span>{countdown.left > 0 ? '距结束' : '已结束'}</span>
      {countdown.left > 0 && <span>{clockText(countdown.left)}</span>}
    </span>
  );
});
