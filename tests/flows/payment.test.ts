import { expect, test } from 'vitest';
import { entriesOf } from '../../server/shared/ledger.ts';
import { cancelOrder, states } from '../../server/shared/orders.ts';
import { paidFor } from '../../server/shared/payments.ts';
import { findOrder } from '../find_order.ts';
import { cheng, xiaoman } from '../residents.ts';
import { expectMessage, openApp, openPage, typePayPassword, withBrowser } from './app.ts';

withBrowser();

const { secondHand, service } = states;

/** Opens the pay page of an unpaid order. */
async function openPayPage(business: 'secondHand' | 'service', orderType: string, as = xiaoman) {
  const phone = await openApp({ as });
  await phone.screen('/main/tab').waitFor();
  const order = findOrder(phone.standIn.world, business, states[business].unpaid, { buyer: as });
  const args = { orderType, price: order.fen / 100, productName: order.title, orderId: String(order.id) };
  await openPage(phone.page, '/pay/pay', args);
  await phone.screen('/pay/pay').waitFor();
  return { ...phone, order, confirm: phone.page.getByRole('button', { name: '确认支付' }) };
}

test('a second-hand item is paid once from the balance, after a wrong password', async () => {
  const { page, standIn, screen, order, confirm } = await openPayPage('secondHand', 'secondh');
  await page.getByRole('radio', { name: '账号支付' }).tap();
  for (const password of ['000000', '123456']) {
    await confirm.dblclick();
    await typePayPassword(page, password);
    if (password === '000000') await expectMessage(page, '支付密码错误');
  }
  await screen('/pay/success/prize')
    .getByText(`¥${order.fen / 100}`)
    .waitFor();
  const booked = entriesOf(standIn.world, order.buyer, 'balance').filter(({ about }) => about === order.id);
  expect(booked.map(({ amount }) => amount)).toEqual([-order.fen]);
  expect(order.state).toBe(secondHand.paid);
  await page.goBack();
  await screen('/secondh/home').or(screen('/main/tab')).waitFor();
});

test('a cancelled WeChat payment can be made again', async () => {
  const { page, screen, order, confirm } = await openPayPage('service', 'homeService');
  await page.getByRole('radio', { name: '微信' }).tap();
  await confirm.tap();
  await page.getByRole('button', { name: '取消付款' }).tap();
  await expectMessage(page, '已取消支付');
  expect(order.state).toBe(service.unpaid);
  await confirm.tap();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await screen('/pay/success/prize').waitFor();
  expect(order.state).toBe(service.paid);
});

test('no money is taken for an order that was cancelled while WeChat was open', async () => {
  const { page, standIn, screen, order, confirm } = await openPayPage('service', 'homeService');
  await page.getByRole('radio', { name: '微信' }).tap();
  await confirm.tap();
  const pay = page.getByRole('button', { name: '付款', exact: true });
  await pay.waitFor();
  cancelOrder(standIn.world, order);
  await pay.tap();
  await expectMessage(page, '订单已取消');
  await screen('/order/my').waitFor();
  expect(paidFor(standIn.world, 'order', order.id)).toBeUndefined();
});

test('a resident without a pay password has to set one first', async () => {
  const { page, screen, order, confirm } = await openPayPage('secondHand', 'secondh', cheng);
  await page.getByRole('radio', { name: '账号支付' }).tap();
  await confirm.tap();
  const form = screen('/settings/pay-password');
  await form.getByLabel('请输入支付密码').fill('12345x6');
  await form.getByLabel('请再次输入支付密码').fill('654321');
  await form.getByRole('button', { name: '确认' }).tap();
  await form.getByText('两次密码输入不一致').waitFor();
  await form.getByLabel('请再次输入支付密码').fill('123456');
  await form.getByRole('button', { name: '确认' }).tap();
  await screen('/pay/pay').waitFor();
  expect(order.buyer.payPassword).toBe('123456');
  await confirm.tap();
  await page.getByLabel('请输入6位支付密码').waitFor();
});

test('leaving during a payment leads to the order, which then shows the result', async () => {
  const { page, standIn, screen, order, confirm } = await openPayPage('secondHand', 'secondh');
  await page.getByRole('radio', { name: '账号支付' }).tap();
  await confirm.tap();
  const pay = standIn.control.hold('pay/pay/create');
  await typePayPassword(page);
  await expect.poll(() => standIn.control.requestsTo('pay/pay/create').length).toBe(1);
  await page.goBack();
  const card = screen('/order/my').getByRole('article', { name: order.title }).first();
  await card.waitFor();
  pay();
  await card.getByText('等待卖家发货').waitFor();
  expect(order.state).toBe(secondHand.paid);
});

test('if the sign-in expires during a payment, a message says so', async () => {
  const { page, standIn, screen, order, confirm } = await openPayPage('secondHand', 'secondh');
  await page.getByRole('radio', { name: '账号支付' }).tap();
  await confirm.tap();
  standIn.control.next('pay/pay/create', { envelope: { code: 401, msg: '' } });
  await typePayPassword(page);
  // The message has to stay on the screen, too.
  await page.getByText('登录已过期，请重新登录').waitFor();
  expect(await page.getByText('登录已过期，请重新登录').count()).toBe(1);
  await screen('/login').waitFor();
  expect(order.state).toBe(secondHand.unpaid);
});
