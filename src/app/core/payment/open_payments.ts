import { asMaps, encodeJson, type Int64 } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { clock } from '@/platform/clock';

const key = 'open_payments';
/** By then the server knows, or the order has lapsed. */
const day = 86_400_000;

const read = () =>
  asMaps(readJson(ownPreferences.get(key) ?? '')).filter(({ since }) => clock.now() - Number(since) < day);
const keep = (all: object[]) => ownPreferences.set(key, encodeJson(all));

/**
 * The orders for which WeChat or Alipay were opened and that weren't given up there. Their money may be on its way, though
 * the server still takes them for unpaid. Kept on the phone, which may end the app while somebody pays.
 */
export const openPayments = {
  has: (orderId: Int64) => read().some((one) => one.orderId === orderId),
  /** `opener` is what opens WeChat or Alipay, and tells one try from another. */
  add: (opener: string, orderId: Int64) => keep([...read(), { opener, orderId, since: clock.now() }]),
  /** Forgets one try, or all for an order. */
  close: (of: string | Int64) =>
    keep(read().filter(({ opener, orderId }) => opener !== of && orderId !== of)),
};
