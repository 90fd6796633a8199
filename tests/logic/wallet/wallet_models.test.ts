import { expect, test } from 'vitest';
import { rowsIn } from '@/app/data/models/response_model';
import {
  CrystalRecord,
  WalletBalanceFlowModel,
  WalletBalanceModel,
  WalletCardLedgerModel,
  WalletIncomeRecordModel,
} from '@/app/data/models/wallet_models';

test.each([
  [{ availableBalanceYuan: ' 12.3 ', availableBalance: 99_999 }, '12.3', undefined],
  [{ availableBalance: '1234', loveBeanBalance: '120' }, '12.34', 120],
  [{ availableBalance: 5, loveBeanBalance: 'abc' }, '0.05', undefined],
  [{ loveBeanBalance: 0 }, '0.00', 0],
])('reads the balance %o', (json, yuan, points) => {
  const balance = WalletBalanceModel.fromJson(json);
  expect([balance.availableBalanceYuan, balance.loveBeanBalance]).toEqual([yuan, points]);
});

test.each([
  [{ direction: 'expense', amount: 1500 }, '支出', '-15.00'],
  [{ direction: 'INCOME', amount: -1500, transType: 'REFUND' }, 'REFUND', '+15.00'],
  [{ direction: 'EXPENSE', amountYuan: '1,280.00' }, '支出', '-1280.00'],
])('reads the balance record %o', (json, title, amountText) =>
  expect(WalletBalanceFlowModel.fromJson(json)).toMatchObject({ title, amountText }),
);

test.each([
  [{ incomeTime: '2025-01-03 12:00:00', amount: 1000 }, '2025/01/03', '+10'],
  [{ incomeTime: '2025-1-3', amount: 1050 }, '2025-1-3', '+10.50'],
])('reads the income record %o', (json, displayDate, amountText) =>
  expect(WalletIncomeRecordModel.fromJson(json)).toMatchObject({
    displayDate,
    amountText,
    displayTitle: '收益',
  }),
);

test.each([
  ['consume', 500, true],
  ['EXPIRE', 500, true],
  ['ADJUST', -500, true],
  ['ADJUST', 500, false],
  ['REFUND', 500, false],
  ['TRANSFER', -500, true],
])('a card record of type %s over %i fen is an expense: %s', (type, amount, isExpense) =>
  expect(WalletCardLedgerModel.fromJson({ type, amount }).isExpense).toBe(isExpense),
);

test.each([
  [{ direction: 'credit', amountUnits: -35 }, '+35'],
  [{ amount: -1_000_000 }, '-1,000,000'],
  [{ direction: 'DEBIT' }, '--'],
])('reads the points record %o', (json, amountText) =>
  expect(CrystalRecord.fromJson(json).amountText).toBe(amountText),
);

test('rowsIn returns the first list that it finds, even an empty one', () => {
  expect(rowsIn({ rows: [], records: [{}] })).toEqual([]);
  expect(rowsIn({ list: [1] })).toEqual([1]);
  expect(rowsIn({ total: 3 })).toEqual([]);
});
