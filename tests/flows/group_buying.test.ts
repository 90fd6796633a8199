import { expect, test } from 'vitest';
import { catalogueOf } from '../../server/shared/catalogue.ts';
import { ordersOf, states } from '../../server/shared/orders.ts';
import { xiaoman } from '../residents.ts';
import { expectMessage, openApp, openPage, openTab, typePayPassword, withBrowser } from './app.ts';

withBrowser();

const { group } = states;
const groupOrders = (world: Parameters<typeof ordersOf>[0]) =>
  ordersOf(world).filter(({ business }) => business === 'group');

test('after a cancelled WeChat payment, the same order is paid with Alipay, including the delivery fee', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman });
  const before = groupOrders(standIn.world).length;
  await openTab(page, '本地商圈');
  await screen('/main/tab')
    .getByRole('button', { name: /阳光玫瑰葡萄/ })
    .tap();
  await page.getByRole('button', { name: /立即跟团/ }).tap();
  await page.getByRole('radio', { name: '两串' }).tap();
  const pay = page.getByRole('button', { name: '立即支付' });
  await page.getByText('林小满女士').waitFor();
  const answer = standIn.control.hold('shopping/api/community/groupOrder/getDeliveryPrice');
  await page.getByRole('button', { name: '提货方式 自提' }).tap();
  await page.getByRole('button', { name: '团长配送' }).tap();
  await pay.tap();
  await expectMessage(page, '正在计算配送费，请稍候');
  answer();
  await page.getByText('¥2.00').waitFor();
  await page.getByRole('radio', { name: '微信支付' }).tap();
  standIn.control.next('shopping/api/wechat/response/WXPaymentOrderServiceGroup', { loseResponse: true });
  await pay.tap();
  await expectMessage(page, '网络连接失败');
  await pay.dblclick();
  await page.getByText('¥48.00', { exact: true }).waitFor();
  await page.getByRole('button', { name: '取消付款' }).tap();
  await page.getByRole('radio', { name: '支付宝支付' }).tap();
  await pay.tap();
  await page.getByRole('button', { name: '付款', exact: true }).tap();

  // The group-buying orders open, although the purchase began in the mall.
  const orders = screen('/local-mall/groupbuy/index');
  await orders.getByRole('button', { name: '查看阳光玫瑰葡萄 一串' }).first().tap();
  await page.getByText('待发货').last().waitFor();
  const all = groupOrders(standIn.world);
  expect(all).toHaveLength(before + 1);
  expect(all[0]).toMatchObject({ state: group.paid, fen: 4800, spec: '两串' });

  await page.getByRole('button', { name: '申请退款' }).tap();
  await expectMessage(page, '申请退款成功');
  await page.getByRole('heading', { name: '已退货' }).waitFor();
  expect(all[0]?.state).toBe(group.refunded);

  // The page of orders that products open has a list of its own, not the one loaded before the refund.
  await openPage(page, '/local-mall/groupbuy/order');
  const latest = screen('/local-mall/groupbuy/order').getByRole('article').first();
  await latest.getByText('已退货').waitFor();
});

test.each([
  ['is lost', { loseResponse: true }, 1],
  ['is empty', { envelope: { code: 200, data: null } }, 0],
])('after a payment whose response %s, the orders show its result', async (_, answer, placed) => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: '/local-mall/groupbuy/index' });
  const before = groupOrders(standIn.world).length;
  await screen('/local-mall/groupbuy/index')
    .getByRole('button', { name: /麒麟西瓜/ })
    .first()
    .tap();
  await page.getByRole('button', { name: /立即跟团/ }).tap();
  await page.getByText('林小满女士').waitFor();
  standIn.control.next('shopping/api/community/groupOrder/payGroupOrder', answer);
  await page.getByRole('button', { name: '立即支付' }).tap();
  await typePayPassword(page);
  await expectMessage(page, '支付结果确认中，请稍后查看订单');
  const shown = screen('/local-mall/groupbuy/index').getByRole('button', { name: '查看麒麟西瓜 一个' });
  await expect.poll(() => shown.count()).toBe(placed);
  expect(groupOrders(standIn.world)).toHaveLength(before + placed);
  expect(standIn.control.requestsTo('shopping/api/community/groupOrder/payGroupOrder')).toHaveLength(1);
});

test('a price that has changed before payment is shown first and paid with the next tap', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: '/local-mall/groupbuy/index' });
  const grapes = catalogueOf(standIn.world).products.find(({ name }) => name.startsWith('阳光玫瑰葡萄'));
  await screen('/local-mall/groupbuy/index')
    .getByRole('button', { name: /阳光玫瑰葡萄/ })
    .first()
    .tap();
  await page.getByRole('button', { name: /立即跟团/ }).tap();
  const form = screen('/local-mall/groupbuy/confirm-order');
  const sum = form.getByText('合计');
  await form.getByText('林小满女士').waitFor();
  if (grapes) grapes.specs[0].fen = 3300;
  const pay = async () => {
    await page.getByRole('button', { name: '立即支付' }).tap();
    await typePayPassword(page);
  };
  await pay();
  await expectMessage(page, '金额有变化');
  await expect.poll(() => sum.textContent()).toContain('33');
  await pay();
  await expectMessage(page, '支付成功');
  expect(groupOrders(standIn.world)[0]).toMatchObject({ state: group.paid, fen: 3300 });
});

test("a purchase cancelled in WeChat and then paid from the balance can't be paid a second time", async () => {
  const shell = '/local-mall/groupbuy/index';
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: shell });
  await screen(shell)
    .getByRole('button', { name: /麒麟西瓜/ })
    .first()
    .tap();
  await page.getByRole('button', { name: /立即跟团/ }).tap();
  await page.getByText('林小满女士').waitFor();
  await page.getByRole('radio', { name: '微信支付' }).tap();
  await page.getByRole('button', { name: '立即支付' }).tap();
  await page.getByRole('button', { name: '取消付款' }).tap();
  await expectMessage(page, '已取消支付');
  await page.getByRole('radio', { name: '账号支付' }).tap();
  await page.getByRole('button', { name: '立即支付' }).tap();
  await typePayPassword(page);
  await expectMessage(page, '支付成功');
  const [paid, left] = groupOrders(standIn.world);
  expect([paid?.state, left?.state]).toEqual([group.paid, group.unpaid]);
  await openPage(page, '/local-mall/groupbuy/order/detail', { orderId: String(left?.id) });
  const order = screen('/local-mall/groupbuy/order/detail');
  await order.getByRole('heading', { name: '待付款' }).waitFor();
  expect(await order.getByRole('button', { name: /付款|支付/ }).count()).toBe(0);
});

test('categories, the search and group leaders all lead to their group-buying products', async () => {
  const { page, screen } = await openApp({ as: xiaoman, at: '/community/groupbuy/home' });
  await page.getByRole('tab', { name: '海鲜水产' }).tap();
  await screen('/community/groupbuy/home')
    .getByRole('button', { name: /大闸蟹/ })
    .last()
    .tap();
  await page.getByText('活蟹到家').waitFor();
  // Another product, opened from the square's search on top of this one, shows its own data.
  await openPage(page, '/search/list', '西瓜');
  await page.getByRole('tab', { name: '团购' }).tap();
  await screen('/search/list').getByRole('button', { name: /西瓜/ }).tap();
  await screen('/local-mall/groupbuy/detail').getByRole('heading', { name: /西瓜/ }).waitFor();
  await page.evaluate(`nav.popUntil('/community/groupbuy/home')`);
  await openPage(page, '/local-mall/groupbuy/index', { tab: 1 });
  await page.getByRole('button', { name: /^团长/ }).first().tap();
  await page.getByRole('tab', { name: '销量' }).tap();
  await screen('/local-mall/groupbuy/leader').getByRole('button', { name: /^查看/ }).first().tap();
  await screen('/local-mall/groupbuy/skill/detail')
    .getByRole('button', { name: /立即跟团/ })
    .waitFor();
});
