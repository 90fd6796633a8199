import { fenOf } from '@/app/core/payment/money';
import type { Json } from '@/app/core/utils/json_value';
import { intRule, listOf, type Model, model, realRule, textRule } from '@/app/core/utils/readers';

const text = textRule();
const trimmed = textRule({ trim: true });
const real = realRule();
/** A missing amount is no 0. */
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

const BillPayment = model(
  {
    amount: real('amount'),
    method: upper('method'),
    time: text('paymentTime'),
    payer: text('payerName'),
    isReversed: (json) => flag('reversed')(json) === true,
  },
  {
    get methodText(): string {
      return methods[this.method] ?? (this.method || '其他');
    },
  },
);

const BillAdjustment = model({
  reason: text('reason'),
  operator: text('operatorName'),
  time: text('adjustmentTime'),
});

const events: Record<string, string> = {
  GENERATED: '账单生成',
  PAID: '完成缴费',
  ADJUSTED: '账单调整',
  REVERSED: '缴费冲正',
};

const BillEvent = model(
  { type: text('eventType'), time: text('eventTime') },
  {
    get title(): string {
      return events[this.type.toUpperCase()] ?? (this.type || '状态变更');
    },
  },
);

const stateTexts: Record<string, string> = {
  PAID: '已缴费',
  PARTIAL: '部分缴费',
  UNPAID: '待缴费',
  OVERDUE: '已逾期',
};

/** What the property manager charges for a room and a month, with all that happened to it since. */
export const PropertyBill = model(
  {
    id: intRule()('id'),
    communityName: text('communityName'),
    buildingName: text('buildingName'),
    unitName: text('unitName'),
    roomNo: text('roomNo'),
    itemName: text('itemName'),
    /** "2026-05" */
    period: text('billingPeriod'),
    dueDate: text('dueDate'),
    builtArea: real('builtArea'),
    receivable: real('receivableAmount'),
    paidAmount: real('paidAmount'),
    outstanding: real('outstandingAmount'),
    displayAmount: maybeReal('displayAmount'),
    paymentStatus: upper('paymentStatus'),
    /** One of the codes, or words of the server's own. It counts before the payment's status. */
    displayStatus: trimmed('displayStatus'),
    canPay: flag('canPay'),
    isMarkedOverdue: (json) => flag('overdue')(json) === true,
    ownerName: text('ownerName', 'owner'),
    phone: text('phone'),
    paymentTime: text('paymentTime'),
    payments: listOf('payments', BillPayment),
    adjustments: listOf('adjustments', BillAdjustment),
    events: listOf('timeline', BillEvent),
  },
  {
    get isPaid(): boolean {
      const shown = this.displayStatus.toUpperCase();
      if (['PAID', '已缴费', '已结清'].includes(shown)) return true;
      return !['UNPAID', 'PARTIAL', 'OVERDUE'].includes(shown) && this.paymentStatus === 'PAID';
    },
    get isPayable(): boolean {
      return !this.isPaid && this.canPay !== false;
    },
    get fen(): number {
      return fenOf(this.displayAmount ?? (this.outstanding > 0 ? this.outstanding : this.receivable));
    },
    get title(): string {
      return this.itemName || '物业缴费';
    },
    get periodText(): string {
      return this.period || '未填写缴费周期';
    },
    get address(): string {
      return this.communityName + this.buildingName + this.unitName + this.roomNo;
    },
    get statusText(): string {
      const code = this.displayStatus.toUpperCase() || this.paymentStatus;
      return stateTexts[code] ?? (this.displayStatus || '待缴费');
    },
    get isPartlyPaid(): boolean {
      return [this.paymentStatus, this.displayStatus.toUpperCase()].includes('PARTIAL');
    },
    /** Whether it belongs to that month; nothing stands for every year or every month. */
    isOf({ year, month }: BillTime): boolean {
      const [ownYear, ownMonth] = this.period.split('-').map(Number);
      return (!year || year === ownYear) && (!month || month === ownMonth);
    },
  },
);
export type PropertyBill = Model<typeof PropertyBill>;

export interface BillTime {
  year?: number;
  month?: number;
}
