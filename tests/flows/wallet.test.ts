import { expect, test } from 'vitest';
import { addEntry, balanceOf, entriesOf } from '../../server/shared/ledger.ts';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openTab, returnToApp, withBrowser } from './app.ts';

withBrowser();

test('a top-up is credited only once, and money can be withdrawn', async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman, at: '/wallet/home' });
  const me = standIn.world.byPhone(xiaoman);
  const before = entriesOf(standIn.world, me, 'balance').length;
  const start = balanceOf(standIn.world, me, 'balance');
  const yuan = (more: number) => (start / 100 + more).toFixed(2);
  await page.getByRole('button', { name: '充值' }).tap();
  await page.getByLabel('充值金额').fill('200');
  await page.getByRole('radio', { name: '微信支付' }).tap();
  await page.getByRole('button', { name: '立即充值' }).dblclick();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await screen('/wallet/home').getByText(yuan(200)).first().waitFor();

  // Meanwhile the resident is paid by a neighbour, which the next page has to show.
  addEntry(standIn.world, me, 'balance', 5000, { kind: 'INCOME', remark: '', about: 1 });
  await page.getByRole('button', { name: '提现' }).tap();
  await page.getByText(`余额${yuan(250)}元`).waitFor();
  await page.getByLabel('提现金额').fill('12.345');
  expect(await page.getByLabel('提现金额').inputValue()).toBe('12.34');
  await page.getByRole('button', { name: /支付宝支付/ }).tap();
  await page.getByRole('button', { name: '立即提现' }).dblclick();
  await expectMessage(page, '提现申请已提交，待审核');
  const booked = entriesOf(standIn.world, me, 'balance').slice(before);
  expect(booked.map(({ amount }) => amount)).toEqual([20_000, 5000, -1234]);
});

test('counts and amounts that failed to load show "--" instead of 0, and load with a tap', async () => {
  const { page, standIn, screen } = await openApp({ as: xiaoman });
  const card = 'im/myFriend/communityStats';
  // Several failures, because opening the tab requests the card more than once.
  for (let i = 0; i < 5; i++) standIn.control.next(card, { status: 502 });
  // The card may have loaded already.
  await page.reload();
  const tab = screen('/main/tab');
  await openTab(page, '我的');
  const again = tab.getByRole('button', { name: '加载失败，点击重试' });
  await again.waitFor();
  await tab.getByRole('button', { name: /^--\s*关注$/ }).waitFor();
  while (standIn.control.take(card));
  await again.tap();
  await tab.getByRole('button', { name: /^\d+\s*关注$/ }).waitFor();

  standIn.control.next('pay/wallet/balance', { status: 502 });
  await tab.getByRole('button', { name: '我的钱包' }).tap();
  const wallet = screen('/wallet/home');
  await wallet.getByRole('button', { name: /^--\s*元\s*余额$/ }).waitFor();
  await wallet.getByRole('button', { name: '加载失败，点击重试' }).tap();
  await wallet.getByRole('button', { name: /^[\d.]+\s*元\s*余额$/ }).waitFor();
});

test('the prize pools are updated live, and reconnect with a tap after a failure', async () => {
  const { page, standIn } = await openApp({ as: xiaoman, at: '/blind-box' });
  await page.getByText(/开奖倒计时：\d\d:\d\d:\d\d/).waitFor();
  const orders = page.getByText('总消费订单量').locator('+ b');
  const first = await orders.innerText();
  await expect.poll(() => orders.innerText()).not.toBe(first);
  standIn.control.next('points/points/sse/pool', { status: 503 });
  await returnToApp(page);
  await page.getByText(/实时连接已断开.*重试/).tap();
  await page.getByText(/实时连接已断开/).waitFor({ state: 'detached' });
});
