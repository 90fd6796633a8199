import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { copyText } from '@/app/core/utils/outside_apps';
import { AppQrCode } from '@/app/core/widgets/app_qr_code';
import { Chips } from '@/app/core/widgets/chips';
import { Icon } from '@/app/core/widgets/icon';
import {
  couponCodeAt,
  formatCouponCode,
  type MyOrderModel,
  qrPayloadAt,
} from '@/app/data/models/order/my_order';
import cross from '@/assets/images/icon_white_close.svg?raw';
import css from './my_order_coupon_code_dialog.module.css';

/** In characters. Longer texts make a QR code too dense for shops to scan from a phone. */
const longestCode = 80;

/** Shows only the coupon codes, for the shop's counter. */
export const showCouponCodes = (order: MyOrderModel) =>
  nav.dialog((close) => <MyOrderCouponCodeDialog order={order} close={close} />);

function MyOrderCouponCodeDialog({ order, close }: { order: MyOrderModel; close: Close }) {
  const [chosen, choose] = useState(0);
  const { couponCodeValues, displayProductName, validTime } = order;
  const code = couponCodeAt(order, chosen);
  const payload = qrPayloadAt(order, chosen);
  return (
    <div className={css.dialog}>
      <header>
        <h2>券码信息</h2>
        <button type="button" className="reach" aria-label="关闭" onClick={() => close()}>
          <Icon svg={cross} size={20} color="var(--ink-3)" />
        </button>
      </header>
      <p className="cut">{displayProductName}</p>
      {couponCodeValues.length > 1 && (
        <>
          <b>本单共 {couponCodeValues.length} 张券码</b>
          <Chips
            words={couponCodeValues.map((_, i) => `第 ${i + 1} 张`)}
            chosen={chosen}
            onChoose={choose}
            label="券码"
            className={css.chips}
          />
        </>
      )}
      <p className={`num ${css.code}`}>
        {code ? (
          <>
            <b>{formatCouponCode(code)}</b>
            <button type="button" className="reach teal" onClick={() => copyText(code.replace(/\s/g, ''))}>
              复制
            </button>
          </>
        ) : (
          '券码正在生成中'
        )}
      </p>
      <div className={css.square}>
        {payload && payload.length <= longestCode ? (
          <AppQrCode data={payload} />
        ) : (
          <p>{payload || '二维码生成中'}</p>
        )}
      </div>
      {validTime && <p className="num">截止日期：{validTime}</p>}
      <small>请向商家出示当前券码</small>
    </div>
  );
}
