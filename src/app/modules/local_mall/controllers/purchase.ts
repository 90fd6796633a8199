import { fenOf } from '@/app/core/payment/money';
import { type PayResult, pay } from '@/app/core/payment/pay';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { Failure } from '@/app/core/utils/failure';
import { encodeJson, type Int64, type Json, JsonValue } from '@/app/core/utils/json_value';

/** The calls of one kind of order. */
export interface Ordering {
  /** Orders; the balance pays at once, with the password. */
  order: (payload: Json, way: PayWay, password: string) => Promise<Json>;
  cancel: (orderId: Int64) => Promise<unknown>;
  /** What opens WeChat and Alipay for an order. */
  openers: Record<'wechat' | 'alipay', (yuan: string, orderId: Int64) => Promise<unknown>>;
  /** Pays an earlier order from the balance. Shops can't: theirs is cancelled and ordered anew. */
  payEarlier?: (orderId: Int64, password: string) => Promise<Json>;
  /** Whether an earlier order can still be paid. */
  check?: (orderId: Int64) => Promise<unknown>;
}

interface Made {
  id: Int64;
  yuan: string;
  answer: Json;
  payload: string;
}

/** The number of ways to pay in the server's orders. */
export const payTypes: Record<PayWay, number> = { balance: 1, wechat: 2, alipay: 3 };

/** One purchase has one order, however often its payment is begun. */
export class Purchase {
  private made?: Made;

  constructor(private readonly ordering: Ordering) {}

  /** What the server said of the order that was paid last. */
  paid: Json = {};

  async pay(payload: Json, way: PayWay): Promise<PayResult> {
    const result = await pay({
      way,
      password: 'typed',
      order: (password) => this.order(payload, way, password),
    });
    if (result.outcome === 'paid') this.made = undefined;
    return result;
  }

  private async order(payload: Json, way: PayWay, password: string): Promise<unknown> {
    const { order, cancel, openers, payEarlier, check } = this.ordering;
    const text = encodeJson(payload);
    const isSame = this.made?.payload === text && (way !== 'balance' || payEarlier);
    if (this.made && !isSame) {
      // Fails when it was paid after all: then there is nothing to order.
      await cancel(this.made.id);
      this.made = undefined;
    }
    if (this.made) {
      await check?.(this.made.id);
      if (way === 'balance' && payEarlier) {
        this.paid = { ...this.made.answer, ...(await payEarlier(this.made.id, password)) };
        return this.paid;
      }
    } else {
      const answer = await order(payload, way, password);
      const id = JsonValue.intValue(answer.id ?? answer.orderId);
      const yuan = answer.orderMoney ?? answer.money ?? answer.payMoney;
      if (id === 0 || yuan === undefined) throw new Failure('获取支付订单失败');
      this.paid = answer;
      if (way === 'balance') return answer;
      this.made = { id, yuan: String(yuan), answer, payload: text };
    }
    this.paid = this.made.answer;
    // Points or a coupon have paid all of it.
    if (fenOf(this.made.yuan) === 0) return true;
    return openers[way === 'alipay' ? way : 'wechat'](this.made.yuan, this.made.id);
  }
}
