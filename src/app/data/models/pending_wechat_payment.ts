import { asMap } from '@/app/core/utils/json_value';
import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';

/** Where a payment leads whose reply arrives when nobody waits for it any more, stored while WeChat is in front. */
export const PendingWechatPayment = model({
  restoreRoute: textRule({ fallback: '/pay/pay' })('restoreRoute'),
  restoreArguments: (json) => asMap(json.restoreArguments),
  successRoute: textRule({ fallback: '/pay/success/prize' })('successRoute'),
  successArguments: (json) => asMap(json.successArguments),
  /** Whose payment it is, and which. */
  userId: intRule()('userId'),
  prepayId: textRule()('prepayId'),
  /** A start of the app has already waited for the reply. */
  waitedFor: ({ waitedFor }) => waitedFor === true,
});
export type PendingWechatPayment = Model<typeof PendingWechatPayment>;
