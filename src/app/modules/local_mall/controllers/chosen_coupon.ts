import { makeAutoObservable, observableRef } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { toast } from '@/app/core/widgets/toast';
import type { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { getLocalMallMemberCoupons } from '@/app/data/providers/mall_order';

/** The coupon of the shop that makes an order cheaper, once the resident has chosen one. */
export class ChosenCoupon {
  value?: LocalMallCouponModel = undefined;

  constructor(private readonly shopId: () => Int64) {
    makeAutoObservable<this, 'shopId'>(
      this,
      { value: observableRef, shopId: false, applyTo: false },
      { autoBind: true },
    );
  }

  async choose() {
    const tenantId = this.shopId();
    if (!tenantId) return toast('获取优惠券失败');
    const chosen = await nav.push('/mall/coupon-select', { tenantId, chosen: this.value?.id });
    if (chosen) this.value = chosen === 'none' ? undefined : chosen;
  }

  /** What is left to pay of so many fen. */
  applyTo = (fen: number): number => this.value?.applyTo(fen) ?? fen;

  /** How an order names it. */
  get fields(): Json {
    return this.value ? { couponsId: String(this.value.couponsId), coupons: this.value.coupons } : {};
  }

  /** It may have been used on another phone: then the order does without. */
  async renew() {
    const { value } = this;
    if (!value) return;
    const own = await getLocalMallMemberCoupons(this.shopId()).catch(() => [value]);
    if (!own.some(({ id, canUse }) => id === value.id && canUse)) this.value = undefined;
  }
}
