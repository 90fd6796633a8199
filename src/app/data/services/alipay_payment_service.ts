import type { PaymentResult } from '@/app/data/models/payment_result';
import { alipay } from '@/platform/alipay';
import { within } from '@/platform/clock';

const unknown: PaymentResult = { outcome: 'pending', message: '支付宝支付结果确认中，请稍后查看订单' };
const failed: PaymentResult = { outcome: 'failed', message: '支付失败，请前往订单页面重新支付' };
const notOpened: PaymentResult = { outcome: 'notStarted', message: '支付宝支付拉起失败' };

const results: Record<string, PaymentResult> = {
  9000: { outcome: 'paid', message: '' },
  6001: { outcome: 'cancelled', message: '' },
  8000: unknown,
  6004: unknown,
};

/** Pays an order text that the server got from Alipay; completes after 90 seconds at the latest. */
export async function startAlipayPayment(order: string, port = alipay): Promise<PaymentResult> {
  if (['', 'null'].includes(order.trim()))
    return { outcome: 'notStarted', message: '获取支付宝支付参数失败' };
  if (port.isMissing) return { outcome: 'notStarted', message: '当前版本暂不支持支付宝支付' };
  const reply = port.pay(order.trim()).then(
    ({ resultStatus }) => results[resultStatus] ?? failed,
    () => notOpened,
  );
  return within(90_000, reply).catch(() => unknown);
}
