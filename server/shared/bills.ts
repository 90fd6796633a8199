import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { seedBills } from '../seeds/bills.ts';
import type { Resident, World } from '../world.ts';

/** A payment received for a bill, with `method` as the property manager's server names it. */
export interface BillReceipt {
  fen: number;
  method: 'WECHAT' | 'ALIPAY' | 'CASH' | 'BANK';
  time: number;
}

export interface Bill {
  id: Int64;
  owner: Resident;
  /** The owner's legal name, unlike `nickName`. */
  ownerName: string;
  /** Where the owner lives: "3栋", "2单元", "602". */
  home: [building: string, unit: string, room: string];
  builtArea: number;
  item: string;
  /** "2026-05" */
  period: string;
  fen: number;
  made: number;
  due: number;
  receipts: BillReceipt[];
}

/** Everybody's, the latest first. */
export const billsOf = (world: World): Bill[] => world.part('bills', () => seedBills(world));

export const openFen = ({ fen, receipts }: Bill): number =>
  receipts.reduce((open, receipt) => open - receipt.fen, fen);
