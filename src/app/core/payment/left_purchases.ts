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
const others = (inputs: string) => read().filter((one) => one.inputs !== inputs);

/** What waits for its money though its page was left, or ended by the phone, by what the resident had chosen there. */
export const leftPurchases = {
  find(inputs: string): Json | undefined {
    const left = read().find((one) => one.inputs === inputs);
    return left && asMap(left.order);
  },
  keep: (inputs: string, order: object) => keep([...others(inputs), { inputs, order, since: clock.now() }]),
  forget: (inputs: string) => keep(others(inputs)),
  /** The one with this order, by its name in `openPayments`: it was paid from the list of orders. */
  forgetOrder: (name: string) => keep(read().filter(({ order }) => asMap(order).name !== name)),
};
