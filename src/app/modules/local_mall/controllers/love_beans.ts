import { makeAutoObservable } from 'mobx';
import { fenOf } from '@/app/core/payment/money';
import type { Loaded } from '@/app/core/utils/loaded';
import { crystals } from '@/app/core/utils/point_names';
import type { LoveBeanQuote } from '@/app/data/models/local_mall_coupon_model';

/** The resident's points, which can pay a part of an order. */
export class LoveBeans {
  private isOn = false;

  constructor(
    /** The price without points, in fen. */
    private readonly due: () => number,
    readonly quote: Loaded<LoveBeanQuote>,
  ) {
    makeAutoObservable<this, 'due'>(this, { due: false }, { autoBind: true });
  }

  /** The highest possible deduction, in fen; 0 until the quote has loaded, and if a coupon already covers the price. */
  get maxDeduction(): number {
    return this.due() === 0 ? 0 : fenOf(this.quote.value?.money ?? 0);
  }

  get isChecked() {
    return this.isOn && this.maxDeduction > 0;
  }

  /** The actual deduction, in fen. */
  get deduction(): number {
    return this.isChecked ? Math.min(this.maxDeduction, this.due()) : 0;
  }

  /** How many points an order with the deduction uses up. */
  get points(): number {
    return this.deduction > 0 ? (this.quote.value?.loveBean ?? 0) : 0;
  }

  get note(): string {
    const { loveBean = 0, totalBalance = 0 } = this.quote.value ?? {};
    if (this.quote.isLoading) return '正在计算可抵扣金额';
    if (this.quote.error) return '可抵扣金额获取失败';
    if (this.maxDeduction === 0) return '当前订单暂不可用';
    return `可用${Math.round(totalBalance || loveBean)}${crystals}，最高可抵扣 ¥${(this.maxDeduction / 100).toFixed(2)}`;
  }

  /** Fetches the quote for a new price. Switches the points off, so that the resident decides again. */
  fetchQuote() {
    this.isOn = false;
    if (this.due() > 0) this.quote.reload();
  }

  setLoveBeanChecked(on: boolean) {
    this.isOn = on;
  }
}
