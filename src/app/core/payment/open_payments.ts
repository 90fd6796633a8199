import type { Int64 } from '@/app/core/utils/json_value';
import { ownPreferences } from '@/app/data/services/own_preferences';
import { clock } from '@/platform/clock';
import { randomUuid } from '@/platform/random_uuid';
import { dayList } from './day_list';
import { leftPurchases } from './left_purchases';

/** Orders of different kinds may have the same id. */
export const orderName = (kind: string, id: Int64) => `${kind} ${id}`;

/** The kind and the id in such a name; nothing in other names. */
export const readOrderName = (name: string) => /^(\w+) (\d+)$/.exec(name)?.slice(1);

interface Try {
  id: string;
  since: number;
  what: string[];
  /** What WeChat calls it. */
  prepayId: string;
}

const tries = dayList<Try>('open_payments');
const isFor = (one: Try, what: string[]) => one.what.some((name) => what.includes(name));

/**
 * The tries to pay that weren't given up: their money may be on its way, though the server still takes what they pay for
 * unpaid. What is paid has names, which it has again after a restart: its order, and what is bought with it.
 */
export const openPayments = {
  has: (what: string[]) => openPayments.times(what).length > 0,

  /** When they were made. */
  times: (what: string[]): number[] =>
    tries
      .read()
      .filter((one) => isFor(one, what))
      .map(({ since }) => Number(since)),

  /** Whether it was to be paid before then. */
  isOlder: (name: string, time: number) => openPayments.times([name]).some((since) => since < time),

  /** Begins a try. Answers what forgets this one, and no other. */
  async add(what: string[], prepayId = ''): Promise<() => Promise<void>> {
    if (what.length === 0) return async () => {};
    const own = ownPreferences.hold();
    const id = randomUuid();
    await tries.keep([...tries.read(own), { id, what, prepayId, since: clock.now() }], own);
    return () =>
      tries.keep(
        tries.read(own).filter((one) => one.id !== id),
        own,
      );
  },

  /** WeChat says late that nothing came of the last try. */
  giveUp(prepayId: string) {
    const all = tries.read();
    const last = all.findLast((one) => one.prepayId === prepayId);
    return tries.keep(all.filter((one) => one !== last));
  },

  /** The server has said how they ended. */
  async settle(what: string[]) {
    await leftPurchases.forgetOrders(what);
    await tries.keep(tries.read().filter((one) => !isFor(one, what)));
  },

  /**
   * The resident has read that it is paid: whoever buys the same from now on means another one. Only its order stays,
   * which invites to pay it once more until the server has heard of the money.
   */
  async notePaid(what: string[]) {
    await leftPurchases.forgetOrders(what);
    const all = tries
      .read()
      .map((one) => (isFor(one, what) ? { ...one, what: one.what.filter(readOrderName) } : one));
    await tries.keep(all.filter((one) => one.what.length > 0));
  },
};
