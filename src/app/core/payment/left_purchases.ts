import { asMap, asMaps, encodeJson, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { clock } from '@/platform/clock';

const key = 'left_purchases';
/** No unpaid order waits longer. */
const day = 86_400_000;

const read = () =>
  asMaps(readJson(ownPreferences.get(key) ?? '')).filter(({ since }) => clock.now() - Number(since) < day);
const keep = (all: object[]) => ownPreferences.set(key, encodeJson(all));
const others = (bought: string) => read().filter((one) => one.bought !== bought);

/** What waits for its money though its page was left, or ended by the phone, by the name of what is bought. */
export const leftPurchases = {
  find(bought: string): Json | undefined {
    const found = read().find((one) => one.bought === bought);
    return found && asMap(found.left);
  },
  keep: (bought: string, left: object) => keep([...others(bought), { bought, left, since: clock.now() }]),
  forget: (bought: string) => keep(others(bought)),
  /** The one with this order, by its name in `openPayments`: it was paid from the list of orders. */
  forgetOrder: (name: string) => keep(read().filter(({ left }) => asMap(asMap(left).order).name !== name)),
};
