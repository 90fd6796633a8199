import { type ReactNode, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { copyText } from '@/app/core/utils/outside_apps';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import { Chips } from '@/app/core/widgets/chips';
import { formatCouponCode, type MyOrderModel, qrPayloadAt } from '@/app/data/models/order/my_order';
import css from './coupon_codes.module.css';

interface Props {
  order: MyOrderModel;
  /** They have been used: nobody needs to scan them any more. */
  isUsed?: boolean;
  children?: ReactNode;
}

/** What the shop asks for, one code at a time. */
export function CouponCodes({ order, isUsed, children }: Props) {
  const [chosen, choose] = useState(0);
  const { couponCodeValues, validTime } = order;
  const place = Math.min(chosen, Math.max(0, couponCodeValues.length - 1));
  const code = couponCodeValues[place] ?? '';
  const payload = qrPayloadAt(order, place);
  return (
    <div className={css.codes}>
      {couponCodeValues.length > 1 && (
        <Chips
          words={couponCodeValues.map((_, i) => `第${i + 1}张`)}
          chosen={place}
          onChoose={choose}
          label={`共${couponCodeValues.length}张券码`}
          className={css.chips}
        />
      )}
      {!isUsed && (
        <div className={css.square}>{payload ? <AppQrCode data={payload} /> : <p>二维码生成中</p>}</div>
      )}
      <p className={`num ${css.code}`} data-used={isUsed || undefined}>
        {code ? <b>{formatCouponCode(code)}</b> : isUsed ? '--' : '券码正在生成中'}
        {code && !isUsed && (
          <button type="button" className="reach teal" onClick={() => copyText(code.replace(/\s/g, ''))}>
            复制
          </button>
        )}
        {isUsed && <span>已使用</span>}
      </p>
      {validTime && !isUsed && <small className="num">有效期至 {validTime}</small>}
      {children}
    </div>
  );
}

/** The codes alone, to be held out at the counter. */
export const showCouponCodes = (order: MyOrderModel) =>
  nav.dialog((close) => (
    <div className={css.dialog}>
      <h2>券码信息</h2>
      <p className="cut">{order.displayProductName}</p>
      <CouponCodes order={order}>
        <small>请向商家出示当前券码</small>
      </CouponCodes>
      <button type="button" className="btn quiet wide" onClick={() => close()}>
        关闭
      </button>
    </div>
  ));
