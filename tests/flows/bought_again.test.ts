import { expect, test } from 'vitest';
import { ordersOf, states } from '../../server/shared/orders.ts';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openTab, typePayPassword, withBrowser } from './app.ts';
import { restartDuring } from './restart.ts';

withBrowser();

const { paid, cancelled } = states.store;

/** Opens the app. `order` then orders noodles with the resident's coupon, as often as it is called. */
async function orderNoodles() {
  const app = await openApp({ as: xiaoman });
  const { page, screen, standIn } = app;
  const before = new Set(ordersOf(standIn.world));
  const order = async (way: string) => {
    await openTab(page, '本地商圈');
    const noodles = screen('/main/tab').getByRole('button', { name: /招牌红烧牛肉面/ });
    await noodles.tap();
    // Appears once the product can be bought.
    await page.getByRole('button', { name: '联系商家' }).waitFor();
    await page.getByRole('button', { name: '立即抢购' }).tap();
    await page.getByRole('button', { name: '增加' }).tap();
    await page.getByRole('button', { name: /专享优惠券/ }).tap();
    await page.getByText('邻里九五折券').tap();
    await expectMessage(page, '数量已改为1');
    await page.getByRole('radio', { name: way }).tap();
    await page.getByRole('button', { name: '¥20.90 立即支付' }).tap();
  };
  return {
    app,
    page,
    order,
    ordered: () => ordersOf(standIn.world).filter((one) => !before.has(one)),
    restart: async () => {
      await page.reload();
      await screen('/main/tab').waitFor();
    },
  };
}

test('after a cancelled payment and a restart, the same order is paid another way with its coupon', async () => {
  const { page, order, ordered, restart } = await orderNoodles();
  await order('微信支付');
  await page.getByRole('button', { name: '取消付款' }).tap();
  await expectMessage(page, '已取消支付');
  await restart();
  await order('支付宝支付');
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await page.getByRole('button', { name: '查看券码' }).waitFor();
  expect(ordered().map(({ state, fen }) => [state, fen])).toEqual([[paid, 2090]]);
});

test('if the app restarts while ordering, the next order replaces that one and gets its coupon', async () => {
  const { app, page, order, ordered } = await orderNoodles();
  await restartDuring(app, 'shopping/api/mall/order/paymentOrder', () => order('微信支付'));
  await expect.poll(() => ordered().length).toBe(1);
  await order('账号支付');
  await typePayPassword(page);
  await page.getByRole('button', { name: '查看券码' }).waitFor();
  expect(ordered().map(({ state, fen }) => [state, fen])).toEqual([
    [paid, 2090],
    [cancelled, 2090],
  ]);
});
