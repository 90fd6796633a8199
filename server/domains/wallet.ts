import { type Call, Envelope, type MakeDomain, refuse } from '../domain.ts';
import { fenOf } from '../shared/ledger.ts';
import { type Business, orderFor, payOrder } from '../shared/orders.ts';
import { decryptPayPassword } from '../shared/pay_password.ts';
import { alipayOrder, type Channel, type Payment, wechatOrder } from '../shared/payments.ts';

const channels: Record<string, Channel> = { BALANCE: 'balance', WX_APP: 'wechat', ALIPAY_APP: 'alipay' };

/** Payments and the wallet: balance, records, recharge, withdrawal and bound accounts. */
export const wallet: MakeDomain = (world) => {
  /** The app says what it shows; what is paid is the order's own price. */
  function payFor(
    { resident }: Call,
    id: unknown,
    business: Business,
    fen: unknown,
    channel: unknown,
    secret?: unknown,
  ) {
    const order = orderFor(world, resident, id, 'buyer');
    if (order.business !== business) refuse('订单不存在');
    if (fen !== undefined && fen !== order.fen) refuse('订单金额已变更，请刷新后重试');
    const password = secret === undefined ? undefined : decryptPayPassword(world, secret);
    return payOrder(world, order, channels[String(channel)] ?? refuse('支付方式无效'), { password });
  }

  const opener = (business: Business, channel: string) => (call: Call) => {
    const { orderId, money } = call.query;
    const payment = payFor(call, orderId, business, fenOf(money), channel);
    return channel === 'WX_APP' ? wechatOrder(payment) : alipayOrder(payment);
  };

  const paymentOf = (payment: Payment) => ({
    payOrderNo: `P${payment.id}`,
    payStatus: payment.state === 'paid' ? 'SUCCESS' : 'PENDING',
    ...(payment.channel === 'wechat' && { channelPayload: wechatOrder(payment) }),
    ...(payment.channel === 'alipay' && { channelPayload: { orderString: alipayOrder(payment) } }),
  });

  return {
    calls: {
      'POST visit/api/wechat/response/WXPaymentOrderService': opener('service', 'WX_APP'),
      'POST visit/api/aliPay/response/aliPayMallService': opener('service', 'ALIPAY_APP'),
      'POST shopping/api/wechat/response/WXPaymentOrderMall': opener('store', 'WX_APP'),
      'POST shopping/api/aliPay/response/aliPayMallOrder': opener('store', 'ALIPAY_APP'),
      'POST community/gigOrder/pay': (call) => {
        const { orderId, payChannel, payPassword } = call.body;
        const payment = payFor(call, orderId, 'gig', undefined, payChannel, payPassword);
        return new Envelope({ data: paymentOf(payment), msg: '支付成功' });
      },
      'POST pay/pay/create': (call) => {
        const { bizOrderNo, amount, channel, payPassword } = call.body;
        return paymentOf(payFor(call, bizOrderNo, 'secondHand', amount, channel, payPassword));
      },
    },
  };
};
