import { useState } from 'react';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import { Block } from '@/app/core/widgets/block';
import { Chips } from '@/app/core/widgets/chips';
import {
  couponCodeAt,
  formatCouponCode,
  type MyOrderModel,
  orderStatuses,
  qrPayloadAt,
} from '@/app/data/models/order/my_order';
import css from './coupon_card.module.css';

interface Props {
  order: MyOrderModel;
  onRefund: () => void;
}

/** The coupon codes on the order's page, with a QR code for the shop to scan. Used codes are crossed out. */
export function CouponCard({ order, onRefund }: Props) {
  const [chosen, choose] = useState(0);
  const { couponCodeValues, validTime, orderStatus } = order;
  const code = formatCouponCode(couponCodeAt(order, chosen));
  const payload = qrPayloadAt(order, chosen);
  const count = couponCodeValues.length;
  return (
    <Block title="券码信息" action={count > 1 && <small className={css.count}>共 {count} 张</small>}>
      {count > 1 && (
        <Chips
          words={couponCodeValues.map((_, i) => `第${i + 1}张`)}
          chosen={chosen}
          onChoose={choose}
          label="券码"
          className={css.chips}
        />
      )}
      {orderStatus === orderStatuses.mall.unused ? (
        <>
          <div className={css.square}>{payload && <AppQrCode data={payload} />}</div>
          {validTime && <p className={`num ${css.until}`}>有效期至：{validTime}</p>}
          <p className={`num ${css.code}`}>
            <span className="cut-2">{code ? `券码：${code}` : '券码正在生成中'}</span>
            <button type="button" className="btn low quiet line" onClick={onRefund}>
              申请退款
            </button>
          </p>
        </>
      ) : (
        <p className={`num ${css.code}`}>
          <s className="cut-2">券码：{code || '--'}</s>
          <small>已使用</small>
        </p>
      )}
    </Block>
  );
}
