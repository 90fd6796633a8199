import { asMap, type Json } from '@/app/core/utils/json_value';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';

const text = textRule({ pick: 'filled' });
const real = realRule();
const nonZero = realRule({ pick: 'nonZero' });

/** Reads a text from the coupon, or else from its template `qztMallCoupons`. */
const either =
  (key: string, fallback = '') =>
  (json: Json) =>
    text(key)(json) || text(key)(asMap(json.qztMallCoupons)) || fallback;

const plain = (value: number) => (Number.isInteger(value) ? String(value) : value.toFixed(2));

/** One of the resident's coupons, valid at one shop. */
export const LocalMallCouponModel = model(
  {
    id: intRule()('id'),
    couponsId: intRule()('couponsId', 'id'),
    /** For percentage coupons: 8.5 means that 85 % of the price is paid. */
    coupons: real('coupons'),
    couponsType: countRule()('couponsType'),
    state: countRule()('state'),
    productName: either('productName', '优惠券'),
    tenantName: either('tenantName'),
    startTime: either('startTime'),
    endTime: either('endTime'),
    /** In yuan. */
    amount: (json: Json) =>
      nonZero('j', 'amount', 'money')(asMap(json.qztMallCoupons)) || nonZero('j', 'amount')(json),
  },
  {
    get isPercent(): boolean {
      return this.couponsType === 1 || this.couponsType === 2;
    },
    get canUse(): boolean {
      return !this.isPercent || this.state === 1;
    },
    get amountText(): string {
      return plain(this.isPercent ? this.coupons : this.amount);
    },
    get unitText(): string {
      return this.isPercent ? '折' : '元';
    },
    /** The discount on the order form: "8.5折" or "-¥10". */
    get confirmText(): string {
      if (this.isPercent) return `${this.amountText}折`;
      return this.amount > 0 ? `-¥${this.amountText}` : '已选择';
    },
    get dateText(): string {
      return [this.startTime, this.endTime]
        .filter(Boolean)
        .map((date) => date.replaceAll('-', '.'))
        .join('-');
    },
    /** Returns the discounted price, in fen. */
    applyTo(fen: number): number {
      // Calculated in whole numbers: 25 × 8.2 would be slightly too small, and the price one fen too low.
      if (this.isPercent) return Math.round((fen * Math.round(this.coupons * 100)) / 1000);
      return Math.max(0, fen - Math.round(this.amount * 100));
    },
  },
);
export type LocalMallCouponModel = Model<typeof LocalMallCouponModel>;

/** How much of an order the resident's points can pay. */
export const LoveBeanQuote = model({
  /** In yuan. */
  money: real('money'),
  /** How many points that takes. */
  loveBean: real('loveBean'),
  totalBalance: real('totalBalance'),
});
export type LoveBeanQuote = Model<typeof LoveBeanQuote>;
