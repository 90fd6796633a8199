import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Entry } from '@/app/core/navigation/entry';
import { WalletController } from '@/app/modules/wallet/controllers/wallet_controller';
import { held } from '../../../server/shared/ledger.ts';
import type { StandIn } from '../../../server/stand_in.ts';
import { loseReplies, signIn, startServer, stopServer, xiaoman } from '../stand_in.ts';

let server: StandIn;
let wallet: WalletController;
beforeEach(async () => {
  server = await startServer();
  wallet = new WalletController({} as Entry);
});
afterEach(stopServer);

test('a withdrawal whose answer got lost leaves nothing that would make it again', async () => {
  const resident = signIn(xiaoman);
  await Promise.all([wallet.balance.refresh(), wallet.withdrawal.bindAccounts.refresh()]);
  const before = held(server.world, resident, 'balance');
  wallet.withdrawal.amount.text = '12.50';
  wallet.withdrawal.selectWithdrawMethod('wechat');
  wallet.withdrawal.selectWithdrawMethod('alipay');
  loseReplies('/withdraw');
  await Promise.all([wallet.withdrawal.submitWithdraw(), wallet.withdrawal.submitWithdraw()]);
  expect(held(server.world, resident, 'balance')).toBe(before - 1250);
  expect(wallet.withdrawal.amount.text).toBe('');
  expect(Number(wallet.balance.value?.availableBalanceYuan) * 100).toBeCloseTo(before - 1250);
});

test('a balance that fails to load keeps the last good one', async () => {
  signIn(xiaoman);
  await wallet.loadWalletOverview();
  const known = wallet.balance.value;
  server.control.next('pay/wallet/balance', { envelope: { code: 500, msg: '系统繁忙' } });
  await wallet.loadWalletOverview();
  expect(wallet.balance).toMatchObject({ value: known, error: '温馨提示:系统繁忙' });
});

test('the cards hold what was recharged and not spent', async () => {
  const resident = signIn(xiaoman);
  wallet.cardStatusFilter = '';
  await wallet.loadCardPackage();
  const cards = wallet.cards.value ?? [];
  expect(cards.length).toBeGreaterThan(1);
  const left = cards.reduce((sum, { balance }) => sum + balance, 0);
  expect(left).toBeLessThanOrEqual(held(server.world, resident, 'balance'));
});
