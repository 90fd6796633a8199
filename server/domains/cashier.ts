import { randomUUID } from 'node:crypto';
import { type MakeDomain, open, refuse } from '../domain.ts';
import type { World } from '../world.ts';

/** Stands for the servers of WeChat Pay and Alipay: an order gets its payment here and is told when it is paid. */
export class Cashier {
  #unpaid = new Map<string, () => void>();

  /** The parameters with which the app opens WeChat. */
  wechat(onPaid: () => void) {
    return {
      appId: 'wx0123456789abcdef',
      partnerId: '1900000109',
      prepayId: this.#await(onPaid),
      wxPackage: 'Sign=WXPay',
      nonceStr: randomUUID(),
      timestamp: Math.floor(Date.now() / 1000),
      sign: randomUUID(),
    };
  }

  /** The order text with which the app opens Alipay. */
  alipay(onPaid: () => void) {
    const order = { app_id: '2021000000000000', method: 'alipay.trade.app.pay' };
    return String(new URLSearchParams({ ...order, out_trade_no: this.#await(onPaid), sign: randomUUID() }));
  }

  pay(payment: string) {
    const onPaid = this.#unpaid.get(payment) ?? refuse('支付单不存在');
    this.#unpaid.delete(payment);
    onPaid();
  }

  #await(onPaid: () => void) {
    const payment = `wx${randomUUID()}`;
    this.#unpaid.set(payment, onPaid);
    return payment;
  }
}

export const cashierOf = (world: World) => world.part('cashier', () => new Cashier());

export const cashier: MakeDomain = (world) => ({
  calls: { 'POST cashier/paid': open(({ query }) => cashierOf(world).pay(String(query.payment))) },
});
