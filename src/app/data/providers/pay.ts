import type { PayApp, PayWay } from '@/app/core/payment/pay_ways';
import { DioHttp } from '@/app/core/utils/dio_http';
import type { Int64 } from '@/app/core/utils/json_value';

export const payAppNames: Record<PayApp, string> = { wechat: '微信', alipay: '支付宝' };
export const payApps = Object.keys(payAppNames) as PayApp[];
export const wayNames: Record<PayWay, string> = {
  balance: '账号支付',
  wechat: '微信支付',
  alipay: '支付宝支付',
};
/** What the server calls the ways to pay. */
export const payChannels = {
  balance: 'BALANCE',
  wechat: 'WX_APP',
  alipay: 'ALIPAY_APP',
} as const satisfies Record<PayWay, string>;
export type PayChannel = (typeof payChannels)[PayWay];
/** The numbers that the mall and charity use instead. */
export const payTypes: Record<PayWay, number> = { balance: 1, wechat: 2, alipay: 3 };

/** Only a call with the balance pays. With WeChat or Alipay, it just returns the data that opens them. */
const extraFor = (way: PayWay) => ({ loading: true, onlyReads: way !== 'balance' });

/**
 * Makes a call that returns the data to open WeChat or Alipay for an existing order. `money` is in yuan; the server
 * compares it with its own sum.
 */
const openerFor = (path: string) => async (money: number | string, orderId: Int64) => {
  const extra = { loading: true, onlyReads: true };
  return (await DioHttp.post(path, { queryParameters: { orderId, money }, extra })).data;
};

type Opener = ReturnType<typeof openerFor>;

export const createHomeServiceWechatPay = openerFor('visit/api/wechat/response/WXPaymentOrderService');
export const createHomeServiceAliPay = openerFor('visit/api/aliPay/response/aliPayMallService');
export const createMallWechatPay = openerFor('shopping/api/wechat/response/WXPaymentOrderMall');
export const createMallAliPay = openerFor('shopping/api/aliPay/response/aliPayMallOrder');
export const createCommunityGroupbuyWechatPay = openerFor(
  'shopping/api/wechat/response/WXPaymentOrderServiceGroup',
);
export const createCommunityGroupbuyAliPay = openerFor('shopping/api/aliPay/response/aliPayGroupMallOrder');

/** These calls, by kind of order and by app. */
export const payOpeners: Record<'mall' | 'homeService' | 'group', Record<PayApp, Opener>> = {
  mall: { wechat: createMallWechatPay, alipay: createMallAliPay },
  homeService: { wechat: createHomeServiceWechatPay, alipay: createHomeServiceAliPay },
  group: { wechat: createCommunityGroupbuyWechatPay, alipay: createCommunityGroupbuyAliPay },
};

/** Pays for an odd job. `payPassword` is encrypted, and only needed to pay from the balance. */
export const submitEmploymentOrderPayment = (orderId: Int64, way: PayWay, payPassword: string) =>
  DioHttp.post('community/gigOrder/pay', {
    data: {
      bizCode: 'COMMUNITY_GIG',
      orderId,
      payChannel: payChannels[way],
      ...(payPassword && { payPassword }),
    },
    extra: extraFor(way),
  });

interface SecondHandPayment {
  orderId: string;
  way: PayWay;
  fen: number;
  subject: string;
  payPassword: string;
}

/** Pays for a second-hand item. `payPassword` is encrypted, and only needed to pay from the balance. */
export async function createSecondHandPay(payment: SecondHandPayment): Promise<unknown> {
  const { orderId: bizOrderNo, way, fen: amount, subject, payPassword } = payment;
  const { data } = await DioHttp.post('pay/pay/create', {
    data: {
      bizCode: 'COMMUNITY_SECOND_HAND',
      bizOrderNo,
      channel: payChannels[way],
      amount,
      subject,
      ...(payPassword && { payPassword }),
    },
    extra: extraFor(way),
  });
  return data;
}
