import { beforeEach, expect, test, vi } from 'vitest';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import * as dialogs from '@/app/core/widgets/confirm_dialog';
import * as toasts from '@/app/core/widgets/toast';
import { CrystalRecordsController } from '@/app/modules/wallet/controllers/crystal_records_controller';
import { WalletController } from '@/app/modules/wallet/controllers/wallet_controller';
import { timeText } from '../../../server/domain.ts';
import { addEntry, balanceOf } from '../../../server/shared/ledger.ts';
import { paymentsOf, settle } from '../../../server/shared/payments.ts';
import { eventually } from '../eventually.ts';
import { loseReplies, server, signIn, withServer, xiaoman } from '../stand_in.ts';
import { startWithWechat } from '../wechat.ts';

withServer();

let wallet: WalletController;
beforeEach(() => {
  wallet = new WalletController({} as Entry);
});

test('a withdrawal whose response got lost is made once, and its form is cleared', async () => {
  const resident = signIn(xiaoman);
  await Promise.all([wallet.balance.refresh(), wallet.withdrawal.bindAccounts.refresh()]);
  const before = balanceOf(server.world, resident, 'balance');
  wallet.withdrawal.amount.text = '12.50';
  wallet.withdrawal.selectWithdrawMethod('wechat');
  wallet.withdrawal.selectWithdrawMethod('alipay');
  loseReplies('/withdraw');
  await Promise.all([wallet.withdrawal.submitWithdraw(), wallet.withdrawal.submitWithdraw()]);
  expect(balanceOf(server.world, resident, 'balance')).toBe(before - 1250);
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

test('the cards together hold no more than the balance', async () => {
  const resident = signIn(xiaoman);
  wallet.cardStatusFilter = '';
  await wallet.loadCardPackage();
  const cards = wallet.cards.value ?? [];
  expect(cards.length).toBeGreaterThan(1);
  const left = cards.reduce((sum, { balance }) => sum + balance, 0);
  expect(left).toBeLessThanOrEqual(balanceOf(server.world, resident, 'balance'));
});

const alipayOrder = 'app_id=1&method=alipay.trade.app.pay&sign=x%2By';
test.each([
  ['a plain order', alipayOrder, '当前版本暂不支持支付宝支付'],
  ['an encoded order', encodeURIComponent(alipayOrder), '当前版本暂不支持支付宝支付'],
  ['an unsigned order', 'app_id=1&app_sign=x', '支付宝支付参数格式错误，请稍后重试'],
  ['no order', true, '获取支付宝支付参数失败'],
])('a recharge opens Alipay with a valid order only: %s', async (_, data, text) => {
  signIn(xiaoman);
  const said = vi.spyOn(toasts, 'toast');
  server.control.next('pay/wallet/recharge', { envelope: { code: 200, data } });
  await wallet.recharge.start(5000, 'alipay');
  expect(said).toHaveBeenLastCalledWith(text);
});

test('a recharge without a reply from WeChat is looked up before another is made', async () => {
  signIn(xiaoman);
  const wechat = startWithWechat();
  const said = vi.spyOn(toasts, 'toast');
  wallet.recharge.start(5000, 'wechat');
  await eventually(() => expect(wechat.payments).toHaveLength(1));
  // A refund of the same amount must not be taken for the recharge.
  const refund = { type: 'REFUND', amount: 5000, createTime: timeText(server.world.now()) };
  server.control.next('pay/wallet/records/card-ledger', {
    envelope: { code: 200, rows: [refund], total: 1 },
  });
  const asked = vi.spyOn(dialogs, 'askConfirm').mockResolvedValue(false);
  await new WalletController({} as Entry).recharge.start(5000, 'wechat');
  expect(asked).toHaveBeenCalledOnce();
  const payment = paymentsOf(server.world).all.findLast(({ purpose }) => purpose === 'recharge');
  if (payment) settle(server.world, payment);
  await new WalletController({} as Entry).recharge.start(5000, 'wechat');
  expect(said).toHaveBeenLastCalledWith('之前的充值已到账，请查看余额');
  expect(wechat.payments).toHaveLength(1);
});

test("a recharge that was confirmed after a restart doesn't block the next one", async () => {
  signIn(xiaoman);
  const pages = vi.spyOn(nav, 'push').mockResolvedValue(undefined);
  const recharge = async () => {
    const wechat = startWithWechat();
    wallet.recharge.start(5000, 'wechat');
    await eventually(() => expect(wechat.payments).toHaveLength(1));
    return wechat.payments[0]?.prepayId ?? '';
  };
  const prepayId = await recharge();
  for (const one of paymentsOf(server.world).all) if (one.purpose === 'recharge') settle(server.world, one);
  const restarted = startWithWechat();
  restarted.reply({ type: 'pay', errCode: 0, prepayId });
  await eventually(() => expect(pages).toHaveBeenCalledWith('/wallet/home', {}));
  wallet = new WalletController({} as Entry);
  await recharge();
});

test('a withdrawal that exceeds the balance shows the current balance', async () => {
  const resident = signIn(xiaoman);
  await Promise.all([wallet.balance.refresh(), wallet.withdrawal.bindAccounts.refresh()]);
  const left = 500;
  const spent = balanceOf(server.world, resident, 'balance') - left;
  addEntry(server.world, resident, 'balance', -spent, { kind: 'PAYMENT', remark: '别处用掉' });
  wallet.withdrawal.amount.text = '20';
  wallet.withdrawal.selectWithdrawMethod('alipay');
  await wallet.withdrawal.submitWithdraw();
  expect(wallet.balance.value?.availableBalanceYuan).toBe('5.00');
});

test('an amount that is typed while 全部提现 loads the balance stays', async () => {
  signIn(xiaoman);
  await wallet.balance.refresh();
  const { amount, withdrawAll } = wallet.withdrawal;
  const filled = withdrawAll();
  expect(amount.text).toBe(wallet.balance.value?.availableBalanceYuan);
  amount.text = '50';
  await filled;
  expect(amount.text).toBe('50');
});

test('a withdrawal with the status FAILED in a successful response counts as failed', async () => {
  signIn(xiaoman);
  const said = vi.spyOn(toasts, 'toast');
  await Promise.all([wallet.balance.refresh(), wallet.withdrawal.bindAccounts.refresh()]);
  wallet.withdrawal.amount.text = '20';
  wallet.withdrawal.selectWithdrawMethod('alipay');
  server.control.next('pay/wallet/withdraw', { envelope: { code: 200, data: { status: 'FAILED' } } });
  await wallet.withdrawal.submitWithdraw();
  expect([said.mock.lastCall, wallet.withdrawal.amount.text]).toEqual([['提现失败'], '20']);
});

test('a response without a list of points is an error, not an empty list', async () => {
  signIn(xiaoman);
  const [all] = new CrystalRecordsController().filters;
  server.control.next('points/points/accounts/me/records', { envelope: { code: 200, data: { total: 3 } } });
  await all?.list.refresh();
  expect(all?.list.error).toBe('原晶明细加载失败，请重试');
});

test('equal incomes of one day are all listed, even if they fill a page', async () => {
  signIn(xiaoman);
  const page = (first: number) =>
    Array.from({ length: 20 }, (_, i) => ({ incomeNo: first + i, incomeTime: '2026-05-06', amount: 200 }));
  for (const rows of [page(1), page(21)])
    server.control.next('pay/wallet/records/income', { envelope: { code: 200, rows } });
  await wallet.incomeRecords.refresh();
  await wallet.incomeRecords.loadMore();
  expect(wallet.incomeRecords.items).toHaveLength(40);
});
