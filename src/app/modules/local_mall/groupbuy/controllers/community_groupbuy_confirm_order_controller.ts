import { compareStructural, makeAutoObservable, reaction } from 'mobx';
import { AmapLocationService, coordinateText } from '@/app/core/libs/amap_location';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { fenOf, readYuan, yuanText } from '@/app/core/payment/money';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { refusalText } from '@/app/core/payment/refusal_text';
import { calculateDistanceByLatLng } from '@/app/core/utils/common';
import type { Json } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import type { MapPoint } from '@/app/core/utils/map_projection';
import { once } from '@/app/core/utils/once';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import { outcomeTexts } from '@/app/data/models/payment_result';
import {
  getCommunityGroupbuyDeliveryFee,
  getCommunityGroupbuyDetail,
  getCommunityGroupbuyOrderList,
  payCommunityGroupbuyOrder,
} from '@/app/data/providers/community_groupbuy';
import { getShoppingLoveBeanQuote } from '@/app/data/providers/mall_order';
import { payOpeners, payTypes } from '@/app/data/providers/pay';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { LocalMallLogic } from '../../controllers/local_mall_logic';
import { LoveBeans } from '../../controllers/love_beans';
import { MallPurchase } from '../../controllers/mall_purchase';
import { mallTracker } from '../../local_mall_behavior_tracker';
import { showGroupOrders } from '../show_group_orders';
import { GroupOptions } from './group_options';

const usualDeliveries = [
  { code: '0', name: '自提' },
  { code: '1', name: '团长配送' },
];
const outOfRange = '超出配送范围';
const tryAgain = '支付失败,请重试';

/** The form for a group-buying order: options, quantity, pick-up or delivery by the group leader, and payment. */
export class CommunityGroupbuyConfirmOrderController {
  readonly options: GroupOptions;
  readonly addresses;
  readonly remark = new TextController();
  readonly beans: LoveBeans;
  /** The delivery fee in yuan; empty if the address is out of range. */
  readonly fee: Loaded<string>;
  /** From the resident to the pick-up point, in metres; 0 if unknown. */
  readonly distance: Loaded<number>;
  quantity = 1;
  deliveryType: string;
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
    this.deliveryType =
      (this.deliveryTypes.find(({ code }) => code === '0') ?? this.deliveryTypes[0])?.code ?? '0';
    this.fee = new Loaded(async () => {
      const { isDelivered, home } = this;
      return isDelivered && home
        ? getCommunityGroupbuyDeliveryFee(product.id, home.latitude, home.longitude)
        : '';
    });
    this.distance = new Loaded(() => this.measure());
    this.beans = new LoveBeans(
      () => this.totalPrice,
      new Loaded(() => getShoppingLoveBeanQuote(product.id, yuanText(this.totalPrice))),
    );
    this.purchase.watchLeaving(entry, showGroupOrders);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.addresses.book.refresh();
    const where = () => [this.isDelivered, this.home?.latitude, this.home?.longitude];
    const ask = () => {
      this.fee.refresh();
      this.distance.reload();
    };
    this.#stops = [
      reaction(where, ask, { equals: compareStructural, fireImmediately: true }),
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

  get deliveryTypes() {
    return this.product.deliveryTypeList.length > 0 ? this.product.deliveryTypeList : usualDeliveries;
  }

  get isDelivered() {
    return this.deliveryType === '1';
  }

  /** The chosen address, if it has coordinates. */
  private get home(): MapPoint | undefined {
    const { chosen } = this.addresses;
    return chosen?.latitude && chosen.longitude ? chosen : undefined;
  }

  /** All sums are in fen. */
  get goodsTotal() {
    return this.options.unitPrice * this.quantity;
  }

  get feeFen() {
    return this.isDelivered ? fenOf(this.fee.value) : 0;
  }

  private get totalPrice() {
    return this.goodsTotal + this.feeFen;
  }

  get payablePrice() {
    return this.totalPrice - this.beans.deduction;
  }

  get feeText(): string {
    const { value, isLoading, error } = this.fee;
    if (!this.home) return '--';
    if (isLoading) return '正在计算';
    if (error) return '获取失败，点击重试';
    return value ? `¥${yuanText(fenOf(value))}` : outOfRange;
  }

  get distanceText(): string {
    if (this.distance.isLoading) return '';
    const told = AppLocationService.to.knownLocation ? this.product.kilometres * 1000 : 0;
    const metres = this.distance.value || told;
    if (metres <= 0) return '';
    return `距离您${metres < 1000 ? `${Math.round(metres)}米` : `${(metres / 1000).toFixed(2)}千米`}`;
  }

  /** By car for a delivery, on foot for a pick-up; in a straight line if the map service finds no route. */
  private async measure(): Promise<number> {
    const { isDelivered, home, product } = this;
    const from =
      home ??
      (isDelivered ? undefined : await AppLocationService.to.locatePhone({ requestPermission: false }));
    if (!from || !product.latitude || !product.longitude) return 0;
    const route = await AmapLocationService.routeDistance({
      origin: coordinateText(from),
      destination: coordinateText(product),
      mode: isDelivered ? 'driving' : 'walking',
    });
    return (
      route ?? calculateDistanceByLatLng(from.latitude, from.longitude, product.latitude, product.longitude)
    );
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

  selectDelivery(code: string) {
    this.deliveryType = code;
  }

  selectPayType(way: PayWay) {
    mallTracker.clickPayWay(way);
    this.way = way;
  }

  /** Why the order can't be placed; empty if it can. */
  private get missing(): string {
    const { options, quantity, isDelivered, fee, home } = this;
    if (!this.product.canJoinGroup) return '当前团购不可下单';
    if (!options.specName) return '请选择规格';
    if (isDelivered && !home) return '该地址没有地图位置，请重新编辑';
    if (isDelivered && fee.isLoading) return '正在计算配送费，请稍候';
    if (isDelivered && fee.error) return '配送费获取失败，请重试';
    if (isDelivered && !fee.value) return outOfRange;
    if (quantity > options.limitNum) return `超过该规格下可购买最大数量:${options.limitNum}`;
    return '';
  }

  submit = once(async () => {
    const { chosen, book } = this.addresses;
    if (!chosen && book.isLoading) return toast('正在获取地址，请稍候');
    if (!chosen) {
      toast(this.isDelivered ? '请选择收货地址' : '请选择提货人');
      return void nav.push('/mall/address-select');
    }
    if (this.missing) return toast(this.missing);
    const { outcome, message } = await this.purchase.pay(this.payload, this.way);
    if (outcome === 'refused') {
      const reason = message === outcomeTexts.refused ? tryAgain : message;
      const text = await refusalText(this.entry, reason, () => this.payablePrice, this.renew);
      // Out of range, the sum is lower, but only because it lacks the delivery fee.
      return toast(this.isDelivered && this.feeText === outOfRange ? outOfRange : text);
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
    await this.fee.refresh();
    await this.beans.quote.refresh();
  }

  private get payload(): Json {
    const { product, beans } = this;
    return {
      groupCode: product.groupCode,
      groupMasterId: String(product.groupMasterId),
      groupProductId: product.id,
      id: '',
      money: yuanText(this.payablePrice),
      num: this.quantity,
      deliveryPrice: this.isDelivered ? yuanText(this.feeFen) : '0',
      deliveryType: this.deliveryType,
      goodsPrice: yuanText(this.goodsTotal),
      specName: this.options.specName,
      remark: this.remark.text.trim(),
      addressId: String(this.addresses.chosen?.id ?? ''),
      loveBean: beans.points,
      loveBeanUse: beans.deduction > 0 ? 1 : 0,
    };
  }
}
