import { fenOf, yuanText } from '@/app/core/payment/money';
import { minuteText } from '@/app/core/utils/days';
import type { Json } from '@/app/core/utils/json_value';
import { crystals } from '@/app/core/utils/point_names';
import { countRule, intRule, type Model, model, realRule, textRule } from '@/app/core/utils/readers';

const text = textRule();
const trimmed = textRule({ trim: true });
const filled = textRule({ pick: 'filled', trim: true });
const count = countRule();
/** Undefined when missing, where `count` returns 0. */
const maybeCount = countRule<undefined>({ fallback: undefined });

/** An amount in yuan as text, converted from the fen fields if the yuan fields are empty. */
const money = (yuanKeys: string[], ...fenKeys: string[]) => {
  const [written, fen] = [filled(...yuanKeys), count(...fenKeys)];
  return (json: Json) => written(json) || yuanText(fen(json));
};

const states: Record<string, string> = {
  PENDING_REVIEW: '待审核',
  PROCESSING: '处理中',
  SUCCESS: '已完成',
  COMPLETED: '已完成',
  REJECTED: '审核未通过',
  FAILED: '失败',
};
export const walletStatusText = (status: string): string => states[status.trim().toUpperCase()] ?? '';

/** The balance in yuan, and the points (原晶) with their value. */
export const WalletBalanceModel = model({
  loveBeanBalance: maybeCount('loveBeanBalance'),
  loveBeanBalanceYuan: text('loveBeanBalanceYuan'),
  availableBalanceYuan: money(['availableBalanceYuan'], 'availableBalance'),
  /** The resident has verified their identity. */
  isVerified: ({ realNameAuth }) => realNameAuth === true,
});
export type WalletBalanceModel = Model<typeof WalletBalanceModel>;

export const WalletTodayIncomeModel = model({
  totalIncomeYuan: money(['totalIncomeYuan', 'totalAmountYuan', 'amountYuan'], 'totalIncome', 'totalAmount'),
});

/** An income or expense, as `direction` says; the sign of the amount is ignored. */
export const WalletBalanceFlowModel = model(
  {
    id: intRule()('id'),
    transType: trimmed('transType'),
    isExpense: (json) => text('direction')(json).toUpperCase() === 'EXPENSE',
    /** In fen. */
    amount: (json) => fenOf(text('amountYuan')(json)) || Math.abs(count('amount')(json)),
    remark: trimmed('remark'),
    status: text('status'),
    createTime: text('createTime'),
  },
  {
    get title(): string {
      return this.remark || this.transType || (this.isExpense ? '支出' : '收入');
    },
    get amountText(): string {
      return `${this.isExpense ? '-' : '+'}${yuanText(this.amount)}`;
    },
  },
);
export type WalletBalanceFlowModel = Model<typeof WalletBalanceFlowModel>;

export const WalletIncomeRecordModel = model(
  {
    /** Tells equal incomes apart. Otherwise `PagedList` would take a page of them for the one before. */
    incomeNo: text('incomeNo'),
    incomeTime: trimmed('incomeTime'),
    amount: count('amount'),
    displayTitle: textRule({ pick: 'filled', trim: true, fallback: '收益' })('description', 'incomeSource'),
  },
  {
    get displayDate(): string {
      return this.incomeTime.length < 10
        ? this.incomeTime
        : this.incomeTime.slice(0, 10).replaceAll('-', '/');
    },
    get amountText(): string {
      return `+${this.amount % 100 === 0 ? this.amount / 100 : yuanText(this.amount)}`;
    },
  },
);
export type WalletIncomeRecordModel = Model<typeof WalletIncomeRecordModel>;

/** A prepaid card. Its scope says what it pays for. */
export const WalletCardModel = model({
  cardNo: text('cardNo'),
  scope: textRule({ fallback: 'GENERAL' })('scope'),
  paidAmount: count('paidAmount'),
  balance: count('balance'),
  status: filled('displayStatus', 'status'),
  expireAt: textRule({ trim: true, nullText: true })('expireAt'),
});
export type WalletCardModel = Model<typeof WalletCardModel>;

export const WalletCardLedgerModel = model(
  {
    /** These tell equal records apart, as `incomeNo` does. */
    cardId: text('cardId'),
    bizOrderId: text('bizOrderId'),
    scope: text('scope'),
    type: (json) => text('type')(json).toUpperCase(),
    amount: count('amount'),
    remark: trimmed('remark'),
    createTime: text('createTime'),
  },
  {
    /** Of adjustments, and of types that only a later version knows, the sign of the amount says it. */
    get isExpense(): boolean {
      if (['RECHARGE', 'REFUND'].includes(this.type)) return false;
      return ['CONSUME', 'EXPIRE'].includes(this.type) || this.amount < 0;
    },
  },
);
export type WalletCardLedgerModel = Model<typeof WalletCardLedgerModel>;

/** A WeChat or Alipay account that receives withdrawals. */
export const WalletBindAccountModel = model({
  id: intRule()('id'),
  openId: text('openId'),
  appType: (json) => text('appType')(json).toUpperCase(),
  realName: trimmed('realName'),
  isBound: (json) => text('status')(json).toUpperCase() === 'BOUND',
});
export type WalletBindAccountModel = Model<typeof WalletBindAccountModel>;

const crystalTitles: Record<string, string> = {
  PAYMENT: `订单支付返还${crystals}`,
  REFUND: '退款退回',
  POOL_DRAW: '奖池开奖',
  TASK_REWARD: '任务奖励',
};
const otherCrystalTitles: Record<string, string> = { POINTS_PAY_DEDUCT: `订单${crystals}支付扣减` };

/** Points earned or spent. */
export const CrystalRecord = model(
  {
    id: text('id'),
    bizType: (json) => trimmed('bizType')(json).toUpperCase(),
    direction: (json) => trimmed('direction')(json).toUpperCase(),
    amountUnits: maybeCount('amountUnits', 'amount', 'units'),
    remark: trimmed('remark'),
    occurredAt: trimmed('occurredAt', 'createTime', 'createdAt'),
    amountYuan: realRule<undefined>({ fallback: undefined })('amountYuan'),
    bizId: trimmed('bizId'),
  },
  {
    get title(): string {
      const { bizType, remark } = this;
      return crystalTitles[bizType] ?? (remark || otherCrystalTitles[bizType] || `${crystals}变动`);
    },
    get amountText(): string {
      if (this.amountUnits === undefined) return '--';
      const signs: Record<string, string> = { DEBIT: '-', CREDIT: '+' };
      const sign = signs[this.direction] ?? (this.amountUnits < 0 ? '-' : '');
      return sign + Math.abs(this.amountUnits).toLocaleString('en-US');
    },
    get timeText(): string {
      return minuteText(this.occurredAt);
    },
  },
);
export type CrystalRecord = Model<typeof CrystalRecord>;
