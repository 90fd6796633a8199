import { asMap, asMaps, encodeJson, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { clock } from '@/platform/clock';

const key = 'left_purchases';
const hour = 3_600_000;

const read = () =>
  asMaps(readJson(ownPreferences.get(key) ?? '')).filter(({ since }) => clock.now() - Number(since) < hour);
const keep = (all: object[]) => ownPreferences.set(key, encodeJson(all));
const others = (inputs: string) => read().filter((one) => one.inputs !== inputs);

/**
 * What was being bought when the page was left or the phone ended the app, by what the resident had chosen: the same
 * choices a little later are the same purchase.
 */
export const leftPurchases = {
  /** Its order; an empty one where the balance was to pay for it and nobody heard of the end. */
  find(inputs: Json): Json | undefined {
    const text = encodeJson(inputs);
    const left = read().find((one) => one.inputs === text);
    return left && asMap(left.order);
  },
  keep(inputs: Json, order: object = {}) {
    const text = encodeJson(inputs);
    return keep([...others(text), { inputs: text, order, since: clock.now() }]);
  },
  forget: (inputs: Json) => keep(others(encodeJson(inputs))),
};
