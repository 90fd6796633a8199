import { fenOf } from '@/app/core/payment/money';
import type { Json } from '@/app/core/utils/json_value';
import { intRule, listOf, type Model, model, realRule, textRule } from '@/app/core/utils/readers';

const text = textRule();
const trimmed = textRule({ trim: true });
const real = realRule();
/** Undefined when missing, where `real` returns 0. */
const maybeReal = realRule<undefined>({ fallback: undefined });

const flag = (key: string) => (json: Json) => {
  const word = String(json[key] ?? '').toLowerCase();
  if (['true', '1'].includes(word)) return true;
  return ['false', '0'].includes(word) ? false : undefined;
};

const upper = (key: string) => (json: Json) => trimmed(key)(json).toUpperCase();

const methods: Record<string, string> = {
  WECHAT: '微信支付',
  ALIPAY: '支付宝',
  CASH: '现金',
  BANK: '银行转账',
};

const PropertyPaymentRecord = model(
  {
    amount: real('amount'),
    method: upper('method'),
    paymentTime: text('paymentTime'),
    payerName: text('payerName'),
    reversed: (json) => flag('reversed')(json) === true,
  },
  {
    get methodText(): string {
      return methods[this.method] ?? (this.method || '其他');
    },
  },
);

const PropertyPaymentAdjustment = model({
  reason: text('reason'),
  operatorName: text('operatorName'),
  adjustmentTime: text('adjustmentTime'),
});

const events: Record<string, string> = {
  GENERATED: '账单生成',
  PAID: '完成缴费',
  ADJUSTED: '账单调整',
  REVERSED: '缴费冲正',
};

const PropertyPaymentTimelineEvent = model(
  { eventType: text('eventType'), eventTime: text('eventTime') },
  {
    get eventTypeText(): string {
      return events[this.eventType.toUpperCase()] ?? (this.eventType || '状态变更');
    },
  },
);

const stateTexts: Record<string, string> = {
  PAID: '已缴费',
  PARTIAL: '部分缴费',
  UNPAID: '待缴费',
  OVERDUE: '已逾期',
};

/** A property manager's bill for one room and month, with its payments and adjustments. */
export const PropertyPaymentItem = model(
  {
    id: intRule()('id'),
    communityName: text('communityName'),
    buildingName: text('buildingName'),
    unitName: text('unitName'),
    roomNo: text('roomNo'),
    itemName: text('itemName'),
    /** "2026-05" */
    billingPeriod: text('billingPeriod'),
    dueDate: text('dueDate'),
    builtArea: real('builtArea'),
    receivableAmount: real('receivableAmount'),
    paidAmount: real('paidAmount'),
    outstandingAmount: real('outstandingAmount'),
    displayAmount: maybeReal('displayAmount'),
    paymentStatus: upper('paymentStatus'),
    /** A status code, or a text to show as it is. Takes precedence over `paymentStatus`. */
    displayStatus: trimmed('displayStatus'),
    canPay: flag('canPay'),
    overdue: (json) => flag('overdue')(json) === true,
    ownerName: text('ownerName', 'owner'),
    phone: text('phone'),
    paymentTime: text('paymentTime'),
    payments: listOf('payments', PropertyPaymentRecord),
    adjustments: listOf('adjustments', PropertyPaymentAdjustment),
    timeline: listOf('timeline', PropertyPaymentTimelineEvent),
  },
  {
    get paid(): boolean {
      const shown = this.displayStatus.toUpperCase();
      if (['PAID', '已缴费', '已结清'].includes(shown)) return true;
      return !['UNPAID', 'PARTIAL', 'OVERDUE'].includes(shown) && this.paymentStatus === 'PAID';
    },
    get payable(): boolean {
      return !this.paid && this.canPay !== false;
    },
    get fen(): number {
      const yuan =
        this.displayAmount ?? (this.outstandingAmount > 0 ? this.outstandingAmount : this.receivableAmount);
      // A charge by area can end in half a fen. `toFixed` rounds it like the paid amount on the bill's page.
      return fenOf(Number(yuan.toFixed(2)));
    },
    get title(): string {
      return this.itemName || '物业缴费';
    },
    get periodText(): string {
      return this.billingPeriod || '未填写缴费周期';
    },
    get address(): string {
      return this.communityName + this.buildingName + this.unitName + this.roomNo;
    },
    get paymentStatusText(): string {
      const code = this.displayStatus.toUpperCase() || this.paymentStatus;
      return stateTexts[code] ?? (this.displayStatus || '待缴费');
    },
    get amountLabel(): string {
      return this.paid ? '应缴金额' : '待缴金额';
    },
    get actionText(): string {
      if (!this.payable) return '查看详情';
      const isPartlyPaid = [this.paymentStatus, this.displayStatus.toUpperCase()].includes('PARTIAL');
      return isPartlyPaid ? '去补缴' : '立即缴费';
    },
    /** Whether the bill is for the given time. An undefined year or month matches any. */
    isOf({ year, month }: PropertyPaymentTime): boolean {
      const [ownYear, ownMonth] = this.billingPeriod.split('-').map(Number);
      return (!year || year === ownYear) && (!month || month === ownMonth);
    },
  },
);
export type PropertyPaymentItem = Model<typeof PropertyPaymentItem>;

export interface PropertyPaymentTime {
  year?: number;
  month?: number;
}
