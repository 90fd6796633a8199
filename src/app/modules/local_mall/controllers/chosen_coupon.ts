import { makeAutoObservable, observableRef } from 'mobx';
import { nav } from '@/app/core/navigation/navigator';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { toast } from '@/app/core/widgets/toast';
import type { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { getLocalMallMemberCoupons } from '@/app/data/providers/mall_order';

type Held = () => Promise<LocalMallCouponModel | undefined>;

/** Those that an order may name: the order whose place it takes gives back the one that it `held`. */
export async function getUsableCoupons(shopId: Int64, held?: Held) {
  const [own, back] = await Promise.all([getLocalMallMemberCoupons(shopId), held?.()]);
  return back && !own.some(({ id }) => id === back.id) ? [back, ...own] : own;
}

/** The coupon of the shop that makes an order cheaper, once the resident has chosen one. */
export class ChosenCoupon {
  value?: LocalMallCouponModel = undefined;

  constructor(
    private readonly shopId: () => Int64,
    private readonly held?: Held,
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
      chosen: this.value?.id,
      held: this.held,
    });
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
    const usable = await getUsableCoupons(this.shopId(), this.held).catch(() => [value]);
    if (!usable.some(({ id, canUse }) => id === value.id && canUse)) this.value = undefined;
  }
}
