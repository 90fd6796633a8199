import type { Int64, Json } from '@/app/core/utils/json_value';

export interface PayArguments {
  /** An odd job, a used thing or an order from a shop; anything else is paid as a home service. */
  orderType?: 'employment' | 'secondh' | 'mall' | 'homeService';
  /** In yuan. */
  price?: number | string;
  productName?: string;
  orderNo?: string;
  orderId?: Int64 | string;
  /** The order's data, as far as the caller has it. Its "orderId", else its "id", takes precedence over `orderId`. */
  orderInfo?: object;
  /** The agreed price of a used thing, in yuan. */
  finalPrice?: number | string;
  /** Where the success page returns to: the resident's orders (of any kind), or the page of the used thing. */
  paymentSource?: 'receivedSecondHandOrders' | 'squareSecondHandDetail';
  /** The time left to pay; undefined if unknown. */
  remainSeconds?: number;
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
