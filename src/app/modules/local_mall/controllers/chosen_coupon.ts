import { makeAutoObservable, observableRef } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { toast } from '@/app/core/widgets/toast';
import type { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { getLocalMallMemberCoupons } from '@/app/data/providers/mall_order';

/** The shop's coupon that the resident has chosen for an order, if any. */
export class ChosenCoupon {
  value?: LocalMallCouponModel = undefined;

  constructor(
    private readonly shopId: () => Int64,
    /** The coupon of an earlier unpaid order. It can be chosen again, because the new order replaces that one. */
    private readonly held?: () => Promise<LocalMallCouponModel | undefined>,
  ) {
    makeAutoObservable<this, 'shopId' | 'held'>(
      this,
      { value: observableRef, shopId: false, held: false, applyTo: false },
      { autoBind: true },
    );
  }

  async choose() {
    const tenantId = this.shopId();
    if (!tenantId) return toast('获取优惠券失败');
    const chosen = await nav.push('/mall/coupon-select', {
      tenantId,
      coupons: this.getUsable,
      chosen: this.value?.id,
    });
    if (chosen) this.value = chosen === 'none' ? undefined : chosen;
  }

  /** The resident's coupons for the shop, including the one from `held`. */
  private async getUsable() {
    const [own, back] = await Promise.all([getLocalMallMemberCoupons(this.shopId()), this.held?.()]);
    return back && !own.some(({ id }) => id === back.id) ? [back, ...own] : own;
  }

  /** The price after the coupon, in fen. */
  applyTo = (fen: number): number => this.value?.applyTo(fen) ?? fen;

  /** The coupon in the fields of an order request. */
  get fields(): Json {
    return this.value ? { couponsId: String(this.value.couponsId), coupons: this.value.coupons } : {};
  }

  /** Drops the coupon if it can't be used any more, as after an order on another phone. */
  async renew() {
    const { value } = this;
    if (!value) return;
    const usable = await this.getUsable().catch(() => [value]);
    if (!usable.some(({ id, canUse }) => id === value.id && canUse)) this.value = undefined;
  }
}
