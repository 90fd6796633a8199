import { makeAutoObservable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { fenOf, readYuan } from '@/app/core/payment/money';
import { pay } from '@/app/core/payment/pay';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { Countdown, clockText } from '@/app/core/utils/countdown';
import { asMap, type Int64, JsonValue } from '@/app/core/utils/json_value';
import { once } from '@/app/core/utils/once';
import { textRule } from '@/app/core/utils/readers';
import { toast } from '@/app/core/widgets/toast';
import type { MyOrderBusinessType } from '@/app/data/models/order/my_order';
import { outcomeTexts } from '@/app/data/models/payment_result';
import {
  createCommunityGroupbuyAliPay,
  createCommunityGroupbuyWechatPay,
  createHomeServiceAliPay,
  createHomeServiceWechatPay,
  createMallAliPay,
  createMallWechatPay,
  createSecondHandPay,
  submitEmploymentOrderPayment,
} from '@/app/data/providers/pay';
import type { PaidArguments, PayArguments } from '../pay_arguments';

const filled = textRule({ pick: 'filled', trim: true });
const name = filled('productName', 'goodsName', 'itemName', 'title');
const payMethods = { balance: '账号支付', wechat: '微信支付', alipay: '支付宝' };
const businesses: Record<string, MyOrderBusinessType> = {
  mall: 'mall',
  employment: 'employment',
  secondh: 'secondHand',
};
/** They load the order anew when the pay page closes. */
const orderPages = [
  '/order/my',
  '/order/my/detail',
  '/mine/sold-orders/employment-detail',
  '/local-mall/groupbuy/order/detail',
];
/** What opens WeChat and Alipay for an order that doesn't take the balance here. */
const openers = {
  mall: { wechat: createMallWechatPay, alipay: createMallAliPay },
  group: { wechat: createCommunityGroupbuyWechatPay, alipay: createCommunityGroupbuyAliPay },
  homeService: { wechat: createHomeServiceWechatPay, alipay: createHomeServiceAliPay },
};

export class PayController {
  selectedPayMethod?: PayWay = undefined;
  readonly remaining = new Countdown();

  constructor(private readonly entry: Entry<'/pay/pay'>) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.entry.onBack = () => {
      if (!this.submitPayment.isRunning) return true;
      toast(outcomeTexts.pending);
      this.showOrders();
      return false;
    };
    this.remaining.start(this.args.remainSeconds ?? 0);
  }

  onClose() {
    this.remaining.stop();
  }

  /** Pages reopened by a late reply have them from the phone's store. */
  get args(): PayArguments {
    return asMap(this.entry.args);
  }

  /** Shops and services at home don't take the balance here. */
  get ways(): PayWay[] {
    const { orderType = '' } = this.args;
    const takesBalance = ['employment', 'secondh'].includes(orderType);
    return takesBalance ? ['balance', 'wechat', 'alipay'] : ['wechat', 'alipay'];
  }

  get displayAmount() {
    return readYuan(this.dueYuan);
  }

  /** As "02:05"; hours are told where there are some. */
  get remainTimeText() {
    return clockText(this.remaining.left).replace(/^00:/, '');
  }

  selectPayMethod(way: PayWay) {
    this.selectedPayMethod = way;
  }

  submitPayment = once(async () => {
    const { selectedPayMethod } = this;
    const order = asMap(this.args.orderInfo);
    const orderId = JsonValue.intValue(order.orderId ?? order.id ?? this.args.orderId);
    if (Object.keys(this.args).length === 0) return toast('获取订单信息失败');
    if (orderId <= 0) return toast('获取支付订单失败');
    if (!selectedPayMethod) return toast('请选择支付方式');
    if (fenOf(this.dueYuan) === 0) return toast('支付参数不完整');

    let answer: unknown;
    let said = '';
    const { outcome, message } = await pay({
      way: selectedPayMethod,
      orderId: () => orderId,
      order: async (password) => {
        [answer, said = ''] = await this.order(selectedPayMethod, orderId, password);
        return answer;
      },
      returnPages: {
        // Much of the time may have passed by then.
        restoreArguments: { ...this.args, remainSeconds: undefined },
        successArguments: { ...this.paid(selectedPayMethod, orderId) },
      },
    });
    // Whoever has left meanwhile stays where they are.
    if (this.entry.isOpen) {
      if (outcome === 'paid')
        nav.replace('/pay/success/prize', this.paid(selectedPayMethod, orderId, answer));
      if (outcome === 'pending' || outcome === 'unknown') this.showOrders();
    }
    toast((outcome === 'paid' && said) || message);
  });

  /** What the server is asked for, and what it says to a payment that went through. */
  private async order(way: PayWay, orderId: Int64, payPassword: string): Promise<[unknown, string?]> {
    const { orderType, price = 0 } = this.args;
    if (orderType === 'employment') {
      const { data, msg } = await submitEmploymentOrderPayment(orderId, way, payPassword);
      return [data, msg];
    }
    if (orderType === 'secondh') {
      const [fen, subject] = [fenOf(this.dueYuan), this.subject];
      return [await createSecondHandPay({ orderId: String(orderId), way, fen, subject, payPassword })];
    }
    const open = openers[orderType === 'mall' || orderType === 'group' ? orderType : 'homeService'];
    return [await open[way === 'wechat' ? way : 'alipay'](price, orderId)];
  }

  /** The price of a used thing may have been agreed on since. */
  private get dueYuan() {
    const { orderType, price, finalPrice, orderInfo } = this.args;
    if (orderType !== 'secondh') return price;
    return (asMap(orderInfo).finalPrice as number | undefined) ?? finalPrice ?? price;
  }

  private get subject() {
    const order = asMap(this.args.orderInfo);
    const goods = order.secondHandItem ?? order.secondHandItemVo ?? order.item ?? order.goods;
    return this.args.productName?.trim() || name(order) || name(asMap(goods)) || '二手闲置订单';
  }

  private paid(way: PayWay, orderId: Int64, answer?: unknown): PaidArguments {
    const { orderType, orderInfo, orderNo, paymentSource } = this.args;
    const isUsed = orderType === 'secondh';
    const number = isUsed && filled('payOrderNo', 'bizOrderNo', 'orderNo')(asMap(answer));
    return {
      orderType,
      amount: this.dueYuan,
      productName: isUsed ? this.subject : this.args.productName,
      orderNo: number || filled('orderNo')(asMap(orderInfo)) || orderNo || String(orderId),
      payMethod: payMethods[way],
      paymentSource,
    };
  }

  /** Nobody knows whether it was paid: the orders will tell, and here it would be paid again. */
  private showOrders() {
    if (orderPages.includes(this.entry.below?.name ?? '')) this.entry.close();
    else nav.replace('/order/my', { business: businesses[this.args.orderType ?? ''] ?? 'homeService' });
  }
}
