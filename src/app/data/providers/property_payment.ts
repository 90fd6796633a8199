import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { asMap, type Int64, type Json } from '@/app/core/utils/json_value';
import { type Model, model, textRule } from '@/app/core/utils/readers';
import { wholeList } from '@/app/core/utils/whole_list';
import { PropertyPaymentItem } from '@/app/data/models/property_payment';
import { messageOr, withRows } from '@/app/data/models/response_model';
import type { PayChannel } from './pay';

export type BillTab = 'UNPAID' | 'PAID';

/** The resident's bills, each with its history. There is no call for a single bill. */
export async function getPropertyBillList(tab: BillTab, pageNum: number, pageSize: number) {
  const queryParameters = { tab, pageNum, pageSize };
  return withRows(
    requireSignIn(await DioHttp.get('property/billing/user/bills', { queryParameters })),
    PropertyPaymentItem,
  );
}

async function findIn(tab: BillTab, id: Int64): Promise<PropertyPaymentItem | undefined> {
  const isIt = (bill: PropertyPaymentItem) => bill.id === id;
  return (await wholeList((...page) => getPropertyBillList(tab, ...page), undefined, isIt)).find(isIt);
}

/** Whether the server lists the bill as paid. Nothing that WeChat or Alipay say on the phone proves it. */
export const isPropertyBillSettled = async (id: Int64) => (await findIn('PAID', id))?.paid === true;

/** Loads the current state of a bill. */
export const findPropertyBill = async (id: Int64) => (await findIn('UNPAID', id)) ?? findIn('PAID', id);

export interface PropertyPaymentRequest {
  billId: Int64;
  /** The milliseconds at which the request was made. The same key gets the same order, however often it is sent. */
  idempotencyKey: string;
  subject: string;
  channel: PayChannel;
  usePoints: boolean;
}

const text = textRule();
const upper = (key: string) => (json: Json) => text(key)(json).toUpperCase();

const PropertyPaymentOrder = model(
  {
    providerOrderNo: text('providerOrderNo'),
    sourceOrderNo: text('sourceOrderNo'),
    paymentStatus: upper('paymentStatus'),
    channel: upper('channel'),
    paymentForm: (json) => json.paymentForm,
  },
  {
    get paid(): boolean {
      return this.paymentStatus === 'PAID';
    },
    get terminalFailure(): boolean {
      return ['FAILED', 'CLOSED', 'CANCELLED', 'CANCELED', 'EXPIRED'].includes(this.paymentStatus);
    },
    get isComplete(): boolean {
      return this.paymentStatus !== '' && (this.providerOrderNo || this.sourceOrderNo) !== '';
    },
  },
);
export type PropertyPaymentOrder = Model<typeof PropertyPaymentOrder>;

export async function createPropertyPaymentOrder(
  request: PropertyPaymentRequest,
): Promise<PropertyPaymentOrder> {
  if (!request.subject.trim()) throw new Failure('账单未返回 itemName，无法创建支付订单');
  const { billId, idempotencyKey, subject, channel, usePoints } = request;
  const { msg, data } = await DioHttp.post('property/billing/user/payments', {
    data: { billId, idempotencyKey, subject, channel, usePoints },
  });
  const order = asMap(data);
  if (Object.keys(order).length === 0) throw new Failure(messageOr(msg, '创建物业支付订单失败'));
  return PropertyPaymentOrder.fromJson(order);
}
