/*
 * Buys from a shop in the mall through each way of paying and compares the screen with the orders
 * and ledger entries in `standIn.world`. `openNoodles` brings most of the tests to the same dish,
 * which costs 22.00; from there they cancel, change the amount or leave at a moment when the app
 * could easily pay twice or show an outdated sum. Orders are stored with the newest first, ledger
 * entries with the newest last, and both count money in fen. The last two tests cover the success
 * page without an order and the search field.
 */
import { expect, test } from 'vitest';
import { addEntry, balanceOf, entriesOf } from '../../server/shared/ledger.ts';
import { ordersOf, states } from '../../server/shared/orders.ts';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openPage, openTab, typePayPassword, withBrowser } from './app.ts';

withBrowser();

const { store } = states;

/** Opens the page of a dish from a shop in the mall. */
async function openNoodles() {
  const app = await openApp({ as: xiaoman });
  await openTab(app.page, '本地商圈');
  await app
    .screen('/main/tab')
    .getByRole('button', { name: /招牌红烧牛肉面/ })
    .tap();
  // Appears once the dish can be bought.
  await app.page.getByRole('button', { name: '联系商家' }).waitFor();
  return app;
}

test('after a cancelled WeChat payment, two portions are paid once from the balance and get a code each', async () => {
  const { page, screen, standIn } = await openNoodles();
  const { world } = standIn;
  // Remembers the order objects themselves, so that whatever isn't in this set later was created
  // by the test.
  const before = new Set(ordersOf(world));
  await page.getByRole('button', { name: '立即抢购' }).tap();
  await page.getByRole('button', { name: '增加' }).tap();
  // Two portions at 22.00 each. The button's name contains the sum, so finding it also checks the
  // calculation.
  const pay = page.getByRole('button', { name: '¥44.00 立即支付' });
  await page.getByRole('radio', { name: '微信支付' }).tap();
  await pay.dblclick();
  await page.getByRole('button', { name: '取消付款' }).tap();
  await expectMessage(page, '已取消支付');

  await page.getByRole('radio', { name: '账号支付' }).tap();
  await pay.tap();
  await typePayPassword(page);
  await page.getByRole('button', { name: '查看券码' }).tap();
  await page.getByRole('radio', { name: '第 2 张' }).tap();
  // The newest order comes first, so the paid one precedes the one that was given up.
  const [order, given] = ordersOf(world).filter((one) => !before.has(one));
  const code = order?.codes[1] as string;
  // The second portion's code is shown in groups: four characters, four more, then the rest.
  await page.getByText(`${code.slice(0, 4)} ${code.slice(4, 8)} ${code.slice(8)}`).waitFor();
  await page.getByRole('banner').getByRole('button', { name: '关闭' }).tap();
  await screen('/mall/group-detail').waitFor();

  const [request] = standIn.control.requestsTo('shopping/api/mall/order/paymentOrder');
  // A missing address would become `NaN`, which isn't greater than 0, so this fails then as well.
  expect(Number(request?.body.addressId)).toBeGreaterThan(0);
  // The order with the cancelled WeChat payment was cancelled before the second one was made.
  expect([order?.state, given?.state]).toEqual([store.paid, store.cancelled]);
  const booked = entriesOf(world, order?.buyer as never, 'balance').filter(
    ({ about }) => about === order?.id,
  );
  // One entry of -4,400 fen for 44.00. A second deduction for the same order would make the list
  // longer.
  expect(booked.map(({ amount }) => amount)).toEqual([-4400]);
});

test('if points were spent elsewhere, the new sum is shown first and paid with the next tap', async () => {
  const { page, standIn } = await openNoodles();
  const { world } = standIn;
  const buyer = world.byPhone(xiaoman);
  await page.getByRole('button', { name: '立即抢购' }).tap();
  await page.getByRole('switch', { name: '原晶抵扣' }).tap();
  await page.getByRole('button', { name: '¥0.00 立即支付' }).waitFor();
  // Takes away all but 700 points behind the page's back, while it still shows 0.00. The points
  // then cover 7.00 of the 22.00, which leaves the 15.00 expected below.
  const spent = balanceOf(world, buyer, 'points') - 700;
  addEntry(world, buyer, 'points', -spent, { kind: 'POINTS_PAY_DEDUCT', remark: '别处用掉' });
  await page.getByRole('radio', { name: '微信支付' }).tap();
  await page.getByRole('button', { name: '¥0.00 立即支付' }).tap();
  // The first tap may only bring the new sum to the screen. Nothing is paid until the resident
  // taps again, having seen it.
  await expectMessage(page, '金额有变化');
  await page.getByRole('button', { name: '¥15.00 立即支付' }).tap();
  await page.getByRole('dialog').getByText('¥15.00', { exact: true }).waitFor();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await page.getByRole('button', { name: '查看券码' }).waitFor();
  // The order keeps the full 2,200 fen and the 700 points side by side. The 15.00 paid is the
  // difference.
  expect(ordersOf(world)[0]).toMatchObject({ state: store.paid, fen: 2200, points: 700 });
});

test('at the counter, the typed amount is paid, less the best discount for that amount', async () => {
  const { page, screen, standIn } = await openNoodles();
  await page.getByRole('button', { name: '去买单' }).tap();
  const amount = page.getByLabel('买单金额');
  await amount.fill('99.99');
  // 3.00 off for 99.99. The wait makes sure that this discount is known and could wrongly be used
  // for the next amount.
  await page.getByText('¥96.99').waitFor();
  // Pays before the discount for the new amount has been calculated.
  await amount.fill('1280');
  await page.getByRole('radio', { name: '支付宝支付' }).tap();
  await page.getByRole('button', { name: '立即支付' }).tap();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await page.getByRole('button', { name: '返回', exact: true }).last().tap();
  await screen('/mall/group-detail').waitFor();
  const [order] = ordersOf(standIn.world);
  // 1,280.00 less 25.00 is 125,500 fen. With the outdated discount of 3.00 it would have been
  // 127,700.
  expect(order).toMatchObject({ state: store.paid, fen: 125_500 });
  const [gift] = entriesOf(standIn.world, order?.buyer as never, 'points').slice(-1);
  // The gift follows the sum that was really paid: one point for each of the 1,255 yuan, not for
  // the 1,280 typed in.
  expect(gift).toMatchObject({ about: order?.id, amount: 1255 });
});

test.each([
  ["WeChat doesn't reply", '微信支付', '付款，但不通知应用'],
  ["Alipay's reply is on its way", '支付宝支付', '付款'],
])('leaving the payment while %s leads to the order, not back to the product', async (_, way, answer) => {
  const { page, screen } = await openNoodles();
  await page.getByRole('button', { name: '立即抢购' }).tap();
  await page.getByRole('radio', { name: way }).tap();
  await page.getByRole('button', { name: '¥22.00 立即支付' }).tap();
  const choice = page.getByRole('button', { name: answer, exact: true });
  await choice.tap();
  // The choice disappears once it has been taken. Going back earlier would leave the payment
  // before it was answered.
  await expect.poll(() => choice.count()).toBe(0);
  await page.goBack();
  await screen('/order/my').getByText('招牌红烧牛肉面').first().waitFor();
  // Only here does a reply arrive after the page was left. It is announced by a message on the
  // list of orders, and no dialog may remain on top.
  if (answer === '付款') {
    await expectMessage(page, '支付成功');
    expect(await page.getByRole('dialog').count()).toBe(0);
  }
});

test('a product can be bought again after its unpaid order was paid from the list of orders', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman });
  const before = new Set(ordersOf(standIn.world));
  await openTab(page, '本地商圈');
  // Stops where the way of paying asks for confirmation, so the same steps serve for the cancelled
  // purchase and for the completed one.
  const buy = async () => {
    await screen('/main/tab')
      .getByRole('button', { name: /招牌红烧牛肉面/ })
      .tap();
    await page.getByRole('button', { name: '联系商家' }).waitFor();
    await page.getByRole('button', { name: '立即抢购' }).tap();
    await page.getByRole('radio', { name: '微信支付' }).tap();
    await page.getByRole('button', { name: '¥22.00 立即支付' }).tap();
  };
  const back = async () => {
    await page.evaluate(`nav.popUntil('/main/tab')`);
    await screen('/main/tab').waitFor();
  };
  await buy();
  await page.getByRole('button', { name: '取消付款' }).tap();
  await expectMessage(page, '已取消支付');
  await back();

  await openPage(page, '/order/my');
  await page
    .getByRole('article', { name: /招牌红烧牛肉面/ })
    .getByRole('button', { name: '付款' })
    .first()
    .tap();
  await page.getByRole('radio', { name: '微信' }).tap();
  await page.getByRole('button', { name: '确认支付' }).tap();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await screen('/pay/success/prize').waitFor();
  await back();

  // The first order has meanwhile been paid elsewhere in the app. This purchase must create a new
  // order instead of returning to that one.
  await buy();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await page.getByRole('button', { name: '查看券码' }).waitFor();
  const bought = ordersOf(standIn.world).filter((one) => !before.has(one));
  // Two new orders, both paid: one from the list of orders, one from the second purchase.
  expect(bought.map(({ state }) => state)).toEqual([store.paid, store.paid]);
});

test("the success page doesn't say that something was paid when it is opened without an order", async () => {
  const { page, screen } = await openApp({ as: xiaoman, at: '/mall/pay-success' });
  await screen('/mall/pay-success').getByText('商品信息暂未准备好').waitFor();
  await page.getByRole('button', { name: '去本地商圈看看' }).tap();
  await screen('/main/tab').getByText('特别推荐').waitFor();
});

test("the keyboard's search key searches only once", async () => {
  const { page, standIn } = await openApp({ as: xiaoman, at: '/mall/search' });
  const field = page.locator('[data-route="/mall/search"] input');
  await field.fill('牛肉面');
  await field.press('Enter');
  // The result has to be on the screen before the requests are counted, or the count could be
  // taken too early.
  await page.getByText('招牌红烧牛肉面').waitFor();
  const searches = standIn.control.requestsTo('shopping/api/product/search/getProductList');
  // Counts only requests with the typed words, as the same path also serves other lists of
  // products.
  expect(searches.filter(({ query }) => query.content === '牛肉面')).toHaveLength(1);
});
