import type { PaymentResult } from '@/app/data/models/payment_result';
import { type Alipay, alipay } from '@/platform/alipay';
import { replyWithin } from '@/platform/app_lifecycle';

const outcomes: Record<string, PaymentResult['outcome']> = {
  9000: 'paid',
  6001: 'cancelled',
  8000: 'pending',
  6004: 'pending',
};

const refused = (message: string): PaymentResult => ({ outcome: 'refused', message });

/**
 * Pays with Alipay. `order` is the text that the server got from Alipay. Resolves as `pending` if no reply comes in
 * time; a later one still reaches `onReply`.
 */
export async function startAlipayPayment(
  order: string,
  onReply: (result: PaymentResult) => unknown = () => {},
  port: Omit<Alipay, 'authorize'> = alipay,
): Promise<PaymentResult> {
  if (['', 'null'].includes(order.trim())) return refused('获取支付宝支付参数失败');
  if (port.isMissing) return refused('当前版本暂不支持支付宝支付');
  const reply = port.pay(order.trim()).then(
    ({ resultStatus }): PaymentResult => ({ outcome: outcomes[resultStatus] ?? 'refused', message: '' }),
    () => refused('支付宝支付拉起失败'),
  );
  reply.then(onReply);
  return (await replyWithin(90_000, reply)) ?? { outcome: 'pending', message: '' };
}
