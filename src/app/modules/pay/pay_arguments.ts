import type { Int64, Json } from '@/app/core/utils/json_value';
import type { MyOrderBusinessType } from '@/app/data/models/order/my_order';

/** The `orderType` for each kind of order. */
export const orderTypes = {
  mall: 'mall',
  homeService: 'homeService',
  employment: 'employment',
  secondHand: 'secondh',
} as const satisfies Record<MyOrderBusinessType, string>;

/** The kind of order with this `orderType`. Anything unknown is paid as a home service. */
export const businessOf = (orderType: string | undefined): MyOrderBusinessType =>
  (Object.keys(orderTypes) as MyOrderBusinessType[]).find((kind) => orderTypes[kind] === orderType) ??
  'homeService';

export interface PayArguments {
  orderType?: (typeof orderTypes)[MyOrderBusinessType];
  /** In yuan. */
  price?: number | string;
  productName?: string;
  orderNo?: string;
  orderId?: Int64 | string;
  /** The order's data, as far as the caller has it. Its "orderId", else its "id", takes precedence over `orderId`. */
  orderInfo?: object;
  /** The agreed price of a used thing, in yuan. */
  finalPrice?: number | string;
  /** Where a used thing was bought, as the success page returns there: the resident's orders, or the thing's own page. */
  paymentSource?: 'receivedSecondHandOrders' | 'squareSecondHandDetail';
  /** The time left to pay; undefined if unknown. */
  remainSeconds?: number;
  /** When the ordered work begins, as "2026-03-05 09:00:00". Later, it can't be paid any more. */
  serviceTime?: string;
}

export interface PaidArguments {
  orderType?: string;
  /** In yuan. */
  amount?: number | string;
  productName?: string;
  orderNo?: string;
  payMethod?: string;
  paymentSource?: string;
}

declare global {
  interface PageTypes {
    '/pay/pay': { args?: PayArguments };
    '/pay/success/prize': { args?: PaidArguments | Json };
  }
}
