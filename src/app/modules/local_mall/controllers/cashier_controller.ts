import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import type { PayResult } from '@/app/core/payment/pay';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { refusalText } from '@/app/core/payment/refusal_text';
import type { Json } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { toast } from '@/app/core/widgets/toast';
import { mallTracker } from '../local_mall_behavior_tracker';
import { LocalMallLogic } from './local_mall_logic';
import type { MallPurchase } from './mall_purchase';
import { paidOrder } from './paid_order';
import { leaveToOrders } from './shop_ordering';

/** A payment for the cashier page, with the callbacks of the page that asks for it. */
export interface CashierPayment {
  fen: () => number;
  subject: string;
  pay: (way: PayWay) => Promise<PayResult>;
  /** Updates the sum that `fen` returns. */
  renew: () => Promise<unknown>;
  /** The order as the server answered it. */
  paid: () => Json;
  watchLeaving: MallPurchase['watchLeaving'];
  /** Closes the page that asked. */
  close: () => void;
}

export class CashierController {
  way: PayWay;
  private readonly mall: LocalMallLogic;

  constructor(private readonly entry: Entry<'/mall/pay'>) {
    this.mall = entry.find(LocalMallLogic);
    this.way = this.mall.payWay;
    this.due.watchLeaving(entry, () => {
      this.due.close();
      this.leave(false);
    });
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get due(): CashierPayment {
    return this.entry.args as CashierPayment;
  }

  selectPayMethod(way: PayWay) {
    if (way !== this.way) mallTracker.clickPayWay(way);
    this.way = way;
    this.mall.payWay = way;
  }

  submitHomeServicePay = once(async () => {
    const { due, way } = this;
    const { outcome, message } = await due.pay(way);
    if (outcome === 'refused') return toast(await refusalText(this.entry, message, due.fen, due.renew));
    if (outcome === 'cancelled') return toast(message);
    // Open no other page if the resident has left this one meanwhile.
    const isHere = this.entry.isOpen;
    due.close();
    if (isHere) this.leave(outcome === 'paid');
    if (outcome !== 'paid') toast(message);
    else if (!isHere) toast('支付成功');
  });

  private leave(isPaid: boolean) {
    const { due, way } = this;
    if (!isPaid) return leaveToOrders(this.entry, 'homeService');
    const paid = paidOrder(due.paid(), due.fen(), way);
    mallTracker.record('pay', '商圈订单支付成功', { id: paid.orderNo, name: paid.amount });
    this.entry.replace('/mall/pay-success', paid);
  }
}
