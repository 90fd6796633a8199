import { fenOf, yuanText } from '@/app/core/payment/money';
import type { PayWay } from '@/app/core/payment/pay_ways';
import { localTimeText } from '@/app/core/utils/common';
import type { Json } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { wayNames } from '@/app/data/providers/pay';

/** The details on the page after a successful payment. */
export interface PaidOrder {
  amount: string;
  orderNo: string;
  createTime: string;
  payMethod: string;
}

const filled = textRule({ pick: 'filled', nullText: true });

export const paidOrder = (order: Json, fen: number, way: PayWay): PaidOrder => ({
  amount: yuanText(fenOf(filled('orderMoney', 'payMoney', 'money', 'amount')(order)) || fen),
  orderNo: filled('orderNo', 'orderSn', 'sn', 'orderNumber', 'id', 'orderId')(order) || '--',
  createTime: filled('createTime', 'orderTime', 'payTime', 'addTime')(order) || localTimeText(),
  payMethod: wayNames[way],
});
