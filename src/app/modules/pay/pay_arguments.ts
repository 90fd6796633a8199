import type { Int64, Json } from '@/app/core/utils/json_value';

/** An order that is to be paid. */
export interface PayArguments {
  /** Whose flow pays it: odd jobs, used things, shops; anything else is a service at home. */
  orderType?: 'employment' | 'secondh' | 'mall' | 'homeService';
  /** In yuan. */
  price?: number | string;
  productName?: string;
  orderNo?: string;
  orderId?: Int64 | string;
  /** The order as whoever made it knows it; its "orderId", else its "id", comes before `orderId`. */
  orderInfo?: object;
  /** Of a used thing, in yuan. */
  finalPrice?: number | string;
  /** Where the resident goes back to: the order centre, whatever was bought, or a used thing's own page. */
  paymentSource?: 'receivedSecondHandOrders' | 'squareSecondHandDetail';
  /** For as long as the order waits, where that is known. */
  remainSeconds?: number;
}

/** What was paid. */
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
