import { makeAutoObservable, reaction } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { fenOf, readYuan, yuanText } from '@/app/core/payment/money';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { refusalText } from '@/app/core/payment/refusal_text';
import type { Json } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { outcomeTexts } from '@/app/data/models/payment_result';
import {
  getCommunityGroupbuyDetail,
  getCommunityGroupbuyOrderList,
  payCommunityGroupbuyOrder,
} from '@/app/data/providers/community_groupbuy';
import { getShoppingLoveBeanQuote } from '@/app/data/providers/mall_order';
import { payOpeners, payTypes } from '@/app/data/providers/pay';
import { LocalMallLogic } from '../../controllers/local_mall_logic';
import { LoveBeans } from '../../controllers/love_beans';
import { MallPurchase } from '../../controllers/mall_purchase';
import { mallTracker } from '../../local_mall_behavior_tracker';
import { showGroupOrders } from '../show_group_orders';
import { GroupDelivery, outOfRange } from './group_delivery';
import { GroupOptions } from './group_options';

const tryAgain = '支付失败,请重试';

/** The form for a group-buying order: options, quantity, pick-up or delivery by the group leader, and payment. */
export class CommunityGroupbuyConfirmOrderController {
  readonly options: GroupOptions;
  readonly addresses;
  readonly delivery: GroupDelivery;
  readonly remark = new TextController();
  readonly beans: LoveBeans;
  quantity = 1;
  way: PayWay = 'balance';
  private readonly purchase = new MallPurchase({
    kind: 'group',
    order: async (payload, way, password) => {
      mallTracker.record('order', '提交团购订单', this.target);
      const order = await payCommunityGroupbuyOrder({ ...payload, type: payTypes[way], password });
      // An empty answer stays empty: it leaves open whether the order is paid.
      if (Object.keys(order).length === 0) return order;
      // A sum of 0 is right if points have paid all of it. Otherwise, it is missing.
      const isCovered = order.sumPrice === 0 && fenOf(payload.money) === 0;
      return { ...order, orderMoney: isCovered ? 0 : order.sumPrice || order.orderPrice || payload.money };
    },
    // The server closes unpaid orders by itself.
    cancel: async () => {},
    placed: async () => {
      const { rows } = await getCommunityGroupbuyOrderList(0, 1);
      return rows.map(({ id, productId, paymentStatus, payTime, displayPrice }) => ({
        id,
        productId,
        paymentStatus,
        createTime: payTime,
        orderMoney: readYuan(displayPrice),
      }));
    },
    openers: payOpeners.group,
  });
  #stops: (() => void)[] = [];

  constructor(private readonly entry: Entry<'/local-mall/groupbuy/confirm-order'>) {
    const product = entry.args;
    this.options = new GroupOptions(product);
    this.addresses = entry.find(LocalMallLogic).addresses;
    this.delivery = new GroupDelivery(() => this.product, this.addresses);
    this.beans = new LoveBeans(
      () => this.totalPrice,
      new Loaded(() => getShoppingLoveBeanQuote(product.id, yuanText(this.totalPrice))),
    );
    this.purchase.watchLeaving(entry, showGroupOrders);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.addresses.book.refresh();
    this.#stops = [
      this.delivery.follow(),
      reaction(() => this.totalPrice, this.beans.fetchQuote, { fireImmediately: true }),
    ];
  }

  onClose() {
    for (const stop of this.#stops) stop();
  }

  get product() {
    return this.options.product;
  }

  /** What the usage statistics say about the product. */
  private get target() {
    return { id: this.product.id, name: this.product.title };
  }

  /** All sums are in fen. */
  get goodsTotal() {
    return this.options.unitPrice * this.quantity;
  }

  private get totalPrice() {
    return this.goodsTotal + this.delivery.feeFen;
  }

  get payablePrice() {
    return this.totalPrice - this.beans.deduction;
  }

  setQuantity(count: number) {
    const { limitNum } = this.options;
    // Another option, or a refusal, may have lowered the limit below the quantity.
    if (count > Math.max(limitNum, this.quantity))
      toast(limitNum < 99 ? `超过该规格下可购买最大数量:${limitNum}` : '数量最多为99');
    else this.quantity = Math.max(1, count);
  }

  selectSpecOption(group: number, option: number) {
    const { name = '', options = [] } = this.product.optionGroups[group] ?? {};
    mallTracker.recordClick('选择商品规格', { id: option, name: options[option] }, { specGroup: name });
    this.options.choose(group, option);
  }

  selectPayType(way: PayWay) {
    mallTracker.clickPayWay(way);
    this.way = way;
  }

  /** Why the order can't be placed; empty if it can. */
  private get missing(): string {
    const { options, quantity, delivery } = this;
    if (!this.product.canJoinGroup) return '当前团购不可下单';
    if (!options.specName) return '请选择规格';
    if (delivery.missing) return delivery.missing;
    if (quantity > options.limitNum) return `超过该规格下可购买最大数量:${options.limitNum}`;
    return '';
  }

  submit = once(async () => {
    const { chosen, book } = this.addresses;
    if (!chosen && book.isLoading) return toast('正在获取地址，请稍候');
    if (!chosen) {
      toast(this.delivery.isDelivered ? '请选择收货地址' : '请选择提货人');
      return void nav.push('/mall/address-select');
    }
    if (this.missing) return toast(this.missing);
    const { outcome, message } = await this.purchase.pay(this.payload, this.way);
    if (outcome === 'refused') {
      const reason = message === outcomeTexts.refused ? tryAgain : message;
      const text = await refusalText(this.entry, reason, () => this.payablePrice, this.renew);
      // Out of range, the sum is lower, but only because it lacks the delivery fee.
      return toast(this.delivery.missing === outOfRange ? outOfRange : text);
    }
    toast(message);
    if (outcome === 'cancelled') return;
    if (outcome === 'paid') mallTracker.record('pay', '团购订单支付成功', this.target);
    // Once an order is paid, or may be, its form must not be submitted again.
    if (this.entry.isOpen) showGroupOrders();
  });

  /** After a refusal, fetches what may have changed: the price, the stock, the delivery fee and the points. */
  private async renew() {
    const product = await getCommunityGroupbuyDetail(this.product.id).catch(() => undefined);
    if (product) this.options.renew(product);
    await this.delivery.fee.refresh();
    await this.beans.quote.refresh();
  }

  private get payload(): Json {
    const { product, delivery, beans } = this;
    return {
      groupCode: product.groupCode,
      groupMasterId: String(product.groupMasterId),
      groupProductId: product.id,
      id: '',
      money: yuanText(this.payablePrice),
      num: this.quantity,
      deliveryPrice: delivery.isDelivered ? yuanText(delivery.feeFen) : '0',
      deliveryType: delivery.type,
      goodsPrice: yuanText(this.goodsTotal),
      specName: this.options.specName,
      remark: this.remark.text.trim(),
      addressId: String(this.addresses.chosen?.id ?? ''),
      loveBean: beans.points,
      loveBeanUse: beans.deduction > 0 ? 1 : 0,
    };
  }
}
