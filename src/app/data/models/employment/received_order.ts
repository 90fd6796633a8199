import type { Json } from '@/app/core/utils/json_value';
import { type Model, model } from '@/app/core/utils/readers';
import { gigMaps, orderReader, unitText } from '../order/my_order';
import { first, firstNumber } from '../order/nested';

const text =
  (...keys: string[]) =>
  (json: Json) =>
    first([json, gigMaps(json).order], ...keys);

const channels: Record<string, string> = {
  BALANCE: '账号支付',
  WX_APP: '微信支付',
  WX_JSAPI: '微信支付',
  WECHAT: '微信支付',
  ALIPAY_APP: '支付宝',
  ALIPAY: '支付宝',
};

/** An order for an odd job, with its course, for whoever asked for it and whoever does it. */
export const EmploymentReceivedOrderModel = model(
  {
    order: orderReader('employment').fromJson,
    unitText: unitText,
    unitPrice: (json: Json) => {
      const { order, post } = gigMaps(json);
      return firstNumber([json, order, post], 'priceAmount', 'unitPrice');
    },
    /** Why it was cancelled, or has to be done again. */
    cancelReason: text('cancelReason', 'rejectReason', 'reason'),
    startImage: text('startImage', 'serviceStartImage'),
    completeImage: text('completeImage', 'serviceCompleteImage'),
    workerRemark: text('workerRemark', 'completionRemark'),
    payOrderNo: text('payOrderNo', 'paymentOrderNo'),
    payChannel: text('payChannel', 'channel'),
    payTime: text('payTime', 'paymentTime'),
    acceptTime: text('acceptTime', 'receivedTime', 'takeTime'),
    startTime: text('startTime', 'serviceStartTime'),
    completeTime: text('workerCompleteTime', 'completeTime', 'finishTime'),
    confirmTime: text('confirmTime', 'employerConfirmTime'),
    settleTime: text('settleTime', 'settlementTime'),
    cancelTime: text('cancelTime', 'rejectTime', 'closeTime'),
  },
  {
    get hasStartedService(): boolean {
      return Boolean(this.startImage || this.startTime);
    },
    get paymentMethodText(): string {
      return channels[this.payChannel.toUpperCase()] ?? this.payChannel;
    },
    /** "3小时" */
    get quantity(): string {
      return `${this.order.orderNum}${this.unitText || '份'}`;
    },
  },
);
export type EmploymentReceivedOrderModel = Model<typeof EmploymentReceivedOrderModel>;
