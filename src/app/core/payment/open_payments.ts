import { asMaps, encodeJson, type Int64, type Json } from '@/app/core/utils/json_value';
import { readJson } from '@/app/core/utils/readers';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { clock } from '@/platform/clock';
import { randomUuid } from '@/platform/random_uuid';
import { leftPurchases } from './left_purchases';

const key = 'open_payments';
/** By then the server knows, or the order has lapsed. */
const day = 86_400_000;

/** Orders of different kinds may have the same id. */
export const orderName = (kind: string, id: Int64) => `${kind} ${id}`;

/** The kind and the id in such a name; nothing in other names. */
export const readOrderName = (name: string) => /^(\w+) (\d+)$/.exec(name)?.slice(1);

type Own = Pick<typeof ownPreferences, 'get' | 'set'>;
const read = (own: Own) =>
  asMaps(readJson(own.get(key) ?? '')).filter(({ since }) => clock.now() - Number(since) < day);
const namesOf = ({ what }: Json) => (Array.isArray(what) ? what : []);
const isFor = (one: Json, what: string[]) => namesOf(one).some((name) => what.includes(name));
const keep = (own: Own, all: object[]) => own.set(key, encodeJson(all));

/**
 * The tries to pay that weren't given up: their money may be on its way, though the server still takes what they pay for
 * unpaid. Kept on the phone, which may end the app while somebody pays. What is paid has names, which it has again after
 * a restart: its order, and what is bought with it.
 */
export const openPayments = {
  has: (what: string[]) => openPayments.times(what).length > 0,

  /** When they were made. */
  times: (what: string[]): number[] =>
    read(ownPreferences)
      .filter((one) => isFor(one, what))
      .map(({ since }) => Number(since)),

  /** Begins a try, with what WeChat calls it. Answers what forgets this one, and no other. */
  async add(what: string[], prepayId = ''): Promise<() => Promise<void>> {
    if (what.length === 0) return async () => {};
    const own = ownPreferences.hold();
    const id = randomUuid();
    await keep(own, [...read(own), { id, what, prepayId, since: clock.now() }]);
    return () =>
      keep(
        own,
        read(own).filter((one) => one.id !== id),
      );
  },

  /** WeChat says late that nothing came of the last try. */
  giveUp(prepayId: string) {
    const all = read(ownPreferences);
    const last = all.findLast((one) => one.prepayId === prepayId);
    return keep(
      ownPreferences,
      all.filter((one) => one !== last),
    );
  },

  /** Forgets all tries: the server has said how it ended. */
  async settle(what: string[]) {
    await forgetPurchases(what);
    await keep(
      ownPreferences,
      read(ownPreferences).filter((one) => !isFor(one, what)),
    );
  },

  /**
   * The resident has read that it is paid: whoever buys the same from now on means another one. Only its order stays,
   * which invites to pay it once more until the server has heard of the money.
   */
  async release(...what: string[]) {
    await forgetPurchases(what);
    const all = read(ownPreferences).map((one) =>
      isFor(one, what) ? { ...one, what: namesOf(one).filter(readOrderName) } : one,
    );
    await keep(
      ownPreferences,
      all.filter((one) => namesOf(one).length > 0),
    );
  },
};

async function forgetPurchases(what: string[]) {
  for (const name of what) await leftPurchases.forgetOrder(name);
}
