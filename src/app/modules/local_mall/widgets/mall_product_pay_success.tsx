import { type Close, nav } from '@/app/core/navigation/navigator';
import { fenOf, yuanText } from '@/app/core/payment/money';
import { type Json, JsonValue } from '@/app/core/utils/json_value';
import { showFailure } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import { getMallOrderCode } from '@/app/data/providers/my_order';
import { showCouponCodes } from '@/app/modules/order/my/widgets/my_order_coupon_code_dialog';
import { mallTracker } from '../local_mall_behavior_tracker';
import { DoneMark } from './done_mark';
import css from './mall_product_pay_success.module.css';

/**
 * Closes the order form, says that the order is paid, and offers to show its coupon codes. Payments at the counter
 * have none (`hasCodes`). If the resident has left the form meanwhile, only a toast appears.
 */
export async function showMallProductPaySuccess(
  entry: { isOpen: boolean; close: () => void },
  order: Json,
  fen: number,
  { hasCodes = true } = {},
) {
  mallTracker.record('pay', '商圈订单支付成功', { id: order.id ?? order.orderId, name: yuanText(fen) });
  if (!entry.isOpen) return toast('支付成功');
  entry.close();
  const wantsCodes = await nav.dialog<boolean>(
    (close) => <Paid yuan={yuanText(fenOf(order.orderMoney) || fen)} hasCodes={hasCodes} close={close} />,
    { dismissible: false },
  );
  if (!wantsCodes) return;
  const orderId = JsonValue.intValue(order.id ?? order.orderId);
  if (!orderId) return toast('获取订单信息失败');
  await getMallOrderCode(orderId).then(
    (found) =>
      found?.couponCodeValues.length || found?.qrUrl ? showCouponCodes(found) : toast('券码正在生成中'),
    showFailure,
  );
}

interface Props {
  yuan: string;
  hasCodes: boolean;
  close: Close<boolean>;
}

const Paid = ({ yuan, hasCodes, close }: Props) => (
  <div className={css.paid}>
    <DoneMark />
    <h2>支付成功</h2>
    <b className="num">¥{yuan}</b>
    <footer>
      {hasCodes && (
        <button type="button" className="btn" onClick={() => close(true)}>
          查看券码
        </button>
      )}
      <button type="button" className={`btn ${hasCodes ? 'line' : ''}`} onClick={() => close(false)}>
        返回
      </button>
    </footer>
  </div>
);
