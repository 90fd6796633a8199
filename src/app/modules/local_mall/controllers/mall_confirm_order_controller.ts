import { makeAutoObservable, observableRef } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { fenOf, readYuan, yuanText } from '@/app/core/payment/money';
import type { Json } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { toast } from '@/app/core/widgets/toast';
import type { HomeServiceDetailModel, HomeServiceSpecModel } from '@/app/data/models/home_service_models';
import type { MallProduct } from '@/app/data/models/mall_product';
import {
  cancelHomeServiceOrder,
  checkHomeServiceOrderOutOfTime,
  getHomeServiceLoveBeanQuote,
  payHomeServiceByOrderId,
  payHomeServiceOrder,
} from '@/app/data/providers/mall_order';
import { getLatestOrders } from '@/app/data/providers/my_order';
import { payOpeners, payTypes } from '@/app/data/providers/pay';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { clock } from '@/platform/clock';
import { mallTracker } from '../local_mall_behavior_tracker';
import { showServiceTimeSheet } from '../widgets/service_time_sheet';
import { ChosenCoupon } from './chosen_coupon';
import { LocalMallLogic } from './local_mall_logic';
import { LoveBeans } from './love_beans';
import { MallPurchase } from './mall_purchase';
import type { Visit } from './service_detail_controller';

/** The home service to book, as chosen on its page. */
export interface Booking {
  product: MallProduct;
  detail: HomeServiceDetailModel;
  spec: HomeServiceSpecModel;
  visit: Visit;
  /** Fetches the service again: its price may change while somebody pays. */
  renew: () => Promise<HomeServiceDetailModel | undefined>;
}

/** The form to book a home service: address, time and price. */
export class MallConfirmOrderController {
  booking: Booking;
  readonly addresses;
  readonly beans: LoveBeans;
  readonly coupon = new ChosenCoupon(
    () => this.booking.detail.tenantId,
    () => this.purchase.heldCoupon(this.bought),
  );
  private readonly purchase = new MallPurchase({
    kind: 'homeService',
    order: (payload, way, password) => payHomeServiceOrder({ ...payload, payType: payTypes[way], password }),
    cancel: cancelHomeServiceOrder,
    placed: async () => (await getLatestOrders('homeService')).rows,
    check: checkHomeServiceOrderOutOfTime,
    payEarlier: payHomeServiceByOrderId,
    openers: payOpeners.homeService,
  });

  constructor(private readonly entry: Entry<'/mall/confirm-order'>) {
    this.booking = entry.args;
    this.addresses = entry.find(LocalMallLogic).addresses;
    const { detail } = this.booking;
    this.beans = new LoveBeans(
      () => this.afterCoupon,
      new Loaded(() => getHomeServiceLoveBeanQuote(detail.tenantId, yuanText(this.price))),
    );
    makeAutoObservable(this, { booking: observableRef }, { autoBind: true });
  }

  onInit() {
    this.addresses.book.refresh();
    this.beans.fetchQuote();
  }

  /** As it is shown. A choice without a price of its own, such as 面议 or 0, costs what the service's card says. */
  get priceText() {
    const { spec, product } = this.booking;
    return fenOf(spec.price) > 0 ? spec.price : product.price;
  }

  /** All amounts are in fen. */
  get price() {
    return fenOf(this.priceText);
  }

  private get afterCoupon(): number {
    return this.coupon.applyTo(this.price);
  }

  get due() {
    return this.afterCoupon - this.beans.deduction;
  }

  async showConfirmOrderServiceTimeSheet() {
    const { workTimeList } = this.booking.detail;
    if (workTimeList.length === 0) return toast('获取店铺工作时间失败，请重试');
    const time = await showServiceTimeSheet(workTimeList);
    if (!time) return;
    mallTracker.recordClick('选择服务时间', { name: time.toISOString() });
    this.booking.visit.time = time;
  }

  submitConfirmOrder() {
    mallTracker.recordClick('立即支付');
    const { chosen: address, book } = this.addresses;
    if (!address && book.isLoading) return toast('正在获取地址，请稍候');
    if (!address) {
      toast('请选择服务地址');
      return nav.push('/mall/address-select');
    }
    const { time, remark } = this.booking.visit;
    // The form may have been open for a while.
    const isOver = time && time.getTime() <= clock.now();
    if (isOver) toast('服务时间已过，请重新选择');
    // If no time is chosen, opening its sheet says enough.
    if (!time || isOver) return this.showConfirmOrderServiceTimeSheet();
    mallTracker.record('order', '提交商圈订单', { name: yuanText(this.due) });
    nav.push('/mall/pay', {
      fen: () => this.due,
      subject: this.booking.product.title,
      pay: (way) => this.purchase.pay(this.payload(address, time), way, this.coupon.value),
      renew: this.renew,
      paid: () => this.purchase.paid,
      watchLeaving: this.purchase.watchLeaving,
      // Once an order is paid, or may be, its form must not be submitted again.
      close: () => {
        remark.clear();
        this.entry.close();
      },
    });
  }

  /** After a refusal, fetches what may have changed: the price, the points and the coupon. */
  private async renew() {
    await this.coupon.renew();
    const detail = await this.booking.renew();
    if (detail) this.setDetail(detail);
    await this.beans.quote.refresh();
  }

  private setDetail(detail: HomeServiceDetailModel) {
    const { spec: before } = this.booking;
    const spec = detail.specList.find(({ id }) => id === before.id) ?? before;
    this.booking = { ...this.booking, detail, spec };
  }

  private get bought() {
    const { id, tenantId } = this.booking.detail;
    return { id, tenantId };
  }

  private payload(address: NonNullable<typeof this.addresses.chosen>, time: Date): Json {
    const { detail, spec } = this.booking;
    const here = AppLocationService.to.currentLocation;
    const item = {
      id: spec.id,
      orderId: 0,
      serProductId: spec.serProductId || detail.serProductId,
      tenantId: spec.tenantId || detail.tenantId,
      specTitle: spec.specTitle,
      productPrice: readYuan(spec.productPrice),
      spaceUnit: spec.spaceUnit,
      specName: spec.specName,
      firstImg: spec.firstImg || detail.firstImg,
      employeeId: spec.employeeId || detail.employeesId,
      num: 1,
      selectType: spec.selectType,
      parentPosition: -1,
      itemPosition: -1,
      packageId: spec.packageId,
      useType: spec.useType,
      packageSpecId: spec.packageSpecId,
      originalPrice: readYuan(spec.originalPrice),
    };
    const local = new Date(time.getTime() - time.getTimezoneOffset() * 60_000);
    return {
      voList: [item],
      specList: [item],
      addressId: address.id,
      latitude: String(address.latitude || here.latitude),
      longitude: String(address.longitude || here.longitude),
      remark: this.booking.visit.remark.text.trim(),
      serviceTime: time.getTime(),
      money: this.due / 100,
      disTime: local.toISOString().slice(0, -1),
      orderId: -1,
      ...this.bought,
      loveBeanUse: this.beans.deduction > 0 ? 1 : 0,
      loveBean: this.beans.deduction / 100,
      ...this.coupon.fields,
    };
  }
}
