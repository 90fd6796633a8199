import { asMap } from '@/app/core/utils/json_value';
import { intRule, type Model, model, textRule } from '@/app/core/utils/readers';

/** A payment started in WeChat, stored with the pages to open if the reply comes late or after a restart of the app. */
export const PendingWechatPayment = model({
  restoreRoute: textRule({ fallback: '/pay/pay' })('restoreRoute'),
  restoreArguments: (json) => asMap(json.restoreArguments),
  successRoute: textRule({ fallback: '/pay/success/prize' })('successRoute'),
  successArguments: (json) => asMap(json.successArguments),
  userId: intRule()('userId'),
  prepayId: textRule()('prepayId'),
  /** A start of the app has already waited for the reply; later starts don't. */
  waitedFor: ({ waitedFor }) => waitedFor === true,
});
export type PendingWechatPayment = Model<typeof PendingWechatPayment>;
