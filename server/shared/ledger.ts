import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { refuse } from '../domain.ts';
import type { Resident, World } from '../world.ts';

/** The balance counts fen. A point is worth a fen. */
export type Account = 'balance' | 'points';

/** The kinds of entries, as the server names them in the wallet's records. */
export type EntryKind =
  | 'RECHARGE'
  | 'WITHDRAW'
  | 'PAYMENT'
  | 'POINTS_PAY_DEDUCT'
  | 'INCOME'
  | 'REFUND'
  | 'POOL_DRAW'
  | 'TASK_REWARD';

export interface Entry {
  id: Int64;
  owner: Resident;
  account: Account;
  /** Below 0 for what went out. */
  amount: number;
  /** What the account held afterwards. */
  left: number;
  kind: EntryKind;
  remark: string;
  /** The order, bill or payment behind it. */
  about?: Int64;
  time: number;
}

/** Everybody's bookings, oldest first. */
const ledgerOf = (world: World): Entry[] => world.part('ledger', () => []);

export const entriesOf = (world: World, owner: Resident, account: Account): Entry[] =>
  ledgerOf(world).filter((entry) => entry.owner === owner && entry.account === account);

export const balanceOf = (world: World, owner: Resident, account: Account): number =>
  ledgerOf(world).findLast((entry) => entry.owner === owner && entry.account === account)?.left ?? 0;

/** Adds an entry to an account. Only this changes balances and points. Refuses if the account doesn't hold enough. */
export function addEntry(
  world: World,
  owner: Resident,
  account: Account,
  amount: number,
  why: Pick<Entry, 'kind' | 'remark' | 'about'>,
): Entry {
  if (!Number.isSafeInteger(amount) || amount === 0) refuse('金额不正确');
  const left = balanceOf(world, owner, account) + amount;
  if (left < 0) refuse(account === 'balance' ? '余额不足' : '原晶不足');
  const entry = { id: world.newId(), owner, account, amount, left, ...why, time: world.now() };
  ledgerOf(world).push(entry);
  return entry;
}

/** "12.50" */
export const yuan = (fen: number): string => (fen / 100).toFixed(2);

/** From an amount in yuan, as a number or text. */
export const fenOf = (amount: unknown): number => Math.round(Number(amount) * 100);
