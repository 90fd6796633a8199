/**
 * How a payment in WeChat or Alipay ended. `pending`: nobody knows yet, the order page will tell.
 * `notInstalled` and `notStarted`: the other app never opened, so nothing was paid.
 */
export interface PaymentResult {
  outcome: 'paid' | 'cancelled' | 'failed' | 'pending' | 'notInstalled' | 'notStarted';
  /** For the resident; empty when there is nothing to explain. */
  message: string;
}
