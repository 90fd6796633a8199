import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { balanceOf } from '../../server/shared/ledger.ts';
import { listingsOf } from '../../server/shared/listings.ts';
import { type Business, ordersOf, payOrder, reprice, states } from '../../server/shared/orders.ts';
import { confirmPayment } from '../../server/shared/payments.ts';
import { findOrder } from '../find_order.ts';
import { cheng, xiaoman, zhou } from '../residents.ts';
import { chooseFiles, expectMessage, openApp, openPage, withBrowser } from './app.ts';

withBrowser();

const { secondHand, gig } = states;

/** Opens the phones of both sides of an order: 林小满's, who sells, and the buyer's, each with its list of orders. */
async function openBoth(business: Business, state: number, buyerPhone: string) {
  const mine = await openApp({ as: xiaoman, at: '/mine/sold-orders' });
  const theirs = await openApp({ as: buyerPhone, at: '/order/my' });
  const { world } = mine.standIn;
  const order = findOrder(world, business, state, { buyer: buyerPhone, seller: xiaoman });
  for (const [{ page }, from] of [
    [mine, '二手闲置'],
    [theirs, '到店团购'],
  ] as const) {
    const kind = business === 'gig' ? '灵活用工' : '二手闲置';
    if (from === kind) continue;
    await page.getByRole('button', { name: from }).tap();
    await page.locator('[aria-pressed]').getByText(kind).tap();
  }
  const cardOn = (phone: typeof mine) =>
    phone.page
      .getByRole('tabpanel')
      .and(phone.page.locator(':not([inert])'))
      .getByRole('article', { name: order.title })
      .first();
  const balance = () => balanceOf(world, order.seller as NonNullable<typeof order.seller>, 'balance');
  return { mine, theirs, order, cardOn, balance };
}

async function changePrice({ page }: Awaited<ReturnType<typeof openApp>>, price: string) {
  await page.getByRole('button', { name: /商品价格/ }).tap();
  for (const name of price) await page.getByRole('button', { name, exact: true }).tap();
  await page.getByRole('button', { name: '确定', exact: true }).tap();
  await page.getByRole('button', { name: '确定修改' }).tap();
}

test('a second-hand item gets a new price, is paid, sent and received, and only then its seller is paid', async () => {
  const { mine, theirs, order, cardOn, balance } = await openBoth('secondHand', secondHand.unpaid, cheng);
  const before = balance();
  // The buyer has the old price in front of them, and pays the new one.
  await theirs.page.getByRole('tab', { name: '待付款' }).tap();
  await cardOn(theirs).waitFor();
  await mine.page.getByRole('tab', { name: '待付款' }).tap();
  await cardOn(mine).getByRole('button', { name: '修改价格' }).tap();
  await changePrice(mine, '12.5');
  await cardOn(mine)
    .getByText(/12\.5$/)
    .waitFor();

  await cardOn(theirs).getByRole('button', { name: '去付款' }).tap();
  await theirs.page.getByRole('radio', { name: '支付宝' }).tap();
  await theirs.page.getByRole('button', { name: '确认支付' }).tap();
  await theirs.page.getByRole('button', { name: '付款', exact: true }).tap();
  await theirs.page.getByRole('button', { name: '完成' }).tap();
  expect([order.state, order.fen, balance()]).toEqual([secondHand.paid, 1250, before]);

  await mine.page.getByRole('tab', { name: '待发货' }).tap();
  const showAddress = mine.standIn.control.hold('visit/address/androidList');
  await cardOn(mine).getByRole('button', { name: '去发货' }).tap();
  await mine.page.getByRole('button', { name: '我已寄出' }).tap();
  await mine.page.getByRole('button', { name: '确定修改' }).tap();
  await expectMessage(mine.page, '正在获取地址，请稍候');
  showAddress();
  await mine.page.getByText('请选择邮寄地址').waitFor({ state: 'detached' });
  await mine.page.getByRole('button', { name: '确定修改' }).tap();
  await expectMessage(mine.page, '请输入快递单号');
  await mine.page.getByLabel('快递单号').fill('SF1234567890');
  await mine.page.getByRole('button', { name: '确定修改' }).dblclick();
  await expectMessage(mine.page, '发货信息已确认');
  expect(JSON.parse(String(order.more.sellerRemark))).toMatchObject({ trackingNumber: 'SF1234567890' });

  await theirs.page.getByRole('tab', { name: '待收货' }).tap();
  await cardOn(theirs).getByRole('button', { name: '确认收货' }).tap();
  await theirs.page.getByRole('button', { name: '确认收货' }).last().tap();
  await expectMessage(theirs.page, '确认收货成功');
  expect([order.state, balance()]).toEqual([secondHand.received, before + 1250]);
});

test('a paid order can be neither cancelled nor repriced on a phone that still shows it as unpaid', async () => {
  const { mine, theirs, order, cardOn } = await openBoth('secondHand', secondHand.unpaid, cheng);
  const { world } = mine.standIn;
  const thing = listingsOf(world).find(({ id }) => id === order.itemId);
  const before = thing?.fen;
  await cardOn(mine).getByRole('button', { name: '修改价格' }).tap();
  await cardOn(theirs).getByRole('button', { name: '取消订单' }).tap();
  confirmPayment(world, payOrder(world, order, 'wechat'));

  await theirs.page.getByRole('button', { name: '确认取消' }).tap();
  await expectMessage(theirs.page, '订单已变为“等待卖家发货”');
  await cardOn(theirs).getByRole('button', { name: '申请退款' }).waitFor();
  await changePrice(mine, '9');
  await expectMessage(mine.page, '订单状态已变更，请核对后再操作');
  await cardOn(mine).getByRole('button', { name: '去发货' }).waitFor();
  expect([order.state, thing?.fen]).toEqual([secondHand.paid, before]);
  expect(mine.standIn.control.requestsTo('community/secondHandItem')).toEqual([]);
});

test('a seller agrees to the refund that a buyer asked for', async () => {
  const { mine, order, cardOn } = await openBoth('secondHand', secondHand.refunding, cheng);
  await mine.page.getByRole('tab', { name: '退款中' }).tap();
  await cardOn(mine).getByRole('button', { name: '处理退款' }).tap();
  const page = mine.screen('/mine/sold-orders/refund-detail');
  await page.getByText(/^退款\/未发货\/¥ 42\.00\//).waitFor();
  await page.getByRole('button', { name: '同意退款' }).tap();
  await mine.page.getByText('直接退款 ¥ 42.00给买家').waitFor();
  // After leaving before the server has answered, the list shows the result.
  const { control } = mine.standIn;
  const answer = control.hold('community/SecondHandOrder');
  await mine.page.getByRole('button', { name: '确定' }).tap();
  await expect.poll(() => control.requestsTo('community/SecondHandOrder').length).toBe(1);
  await mine.page.goBack();
  await cardOn(mine).getByRole('button', { name: '处理退款' }).waitFor();
  answer();
  await expectMessage(mine.page, '已同意退款');
  expect(order.state).toBe(secondHand.refunded);
  await cardOn(mine).waitFor({ state: 'detached' });
});

test('an odd job is accepted, done again after a refusal, and paid when the employer confirms it', async () => {
  const { mine, theirs, order, cardOn, balance } = await openBoth('gig', gig.paid, zhou);
  const before = balance();
  await cardOn(mine).getByRole('button', { name: '接单' }).tap();
  await expectMessage(mine.page, '接单成功');
  await mine.page.getByRole('tab', { name: '进行中' }).tap();
  await cardOn(mine)
    .getByRole('button', { name: `查看${order.title}` })
    .tap();
  const detail = mine.screen('/mine/sold-orders/employment-detail');
  const photo = async (button: Locator) => {
    await chooseFiles(button, 'server/assets/services/cooking.webp');
  };
  const submit = mine.page.getByRole('button', { name: '确认提交' });
  await photo(detail.getByRole('button', { name: '拍照开始' }));
  await detail.getByText('服务完成后请拍照提交完工').waitFor();
  await detail.getByRole('button', { name: '拍照完成' }).tap();
  // The text is kept when the photo can't be uploaded.
  await mine.page.getByRole('textbox', { name: '确认提交完工' }).fill('钥匙放在门卫');
  mine.standIn.control.next('file/upload', { loseRequest: true });
  await photo(submit);
  await mine.page.getByText('网络连接失败').waitFor();
  await photo(submit);
  await detail.getByText('待雇主确认').waitFor();
  expect(order.more.workerRemark).toBe('钥匙放在门卫');

  await theirs.page.getByRole('tab', { name: '待确认' }).tap();
  await cardOn(theirs).getByRole('button', { name: '拒绝完工' }).tap();
  await theirs.page.getByRole('textbox', { name: '拒绝完工' }).fill('厨房还没有收拾');
  await theirs.page.getByRole('button', { name: '确认返工' }).tap();
  await expectMessage(theirs.page, '已拒绝完工，订单已退回返工');
  expect([order.state, balance()]).toEqual([gig.accepted, before]);

  await detail.getByRole('button', { name: '返回' }).tap();
  await cardOn(mine).getByRole('button', { name: '拍照完成' }).tap();
  await photo(submit);
  await expect.poll(() => order.state).toBe(gig.finished);
  await theirs.page.getByRole('tab', { name: '全部' }).tap();
  await cardOn(theirs).getByRole('button', { name: '确认完工' }).tap();
  await theirs.page.getByRole('button', { name: '确认完工' }).last().tap();
  await cardOn(theirs).getByText('已结算').waitFor();
  expect(balance()).toBe(before + order.fen);
});

test('work is ordered at the shown price, only once, and a changed choice replaces the unpaid order', async () => {
  const { page, standIn, screen } = await openApp({ as: zhou });
  await screen('/main/tab').waitFor();
  const job = listingsOf(standIn.world).find(({ kind, owner }) => kind === 'gig' && owner.phone === xiaoman);
  if (!job) throw new Error('nobody offers work');
  const { id, owner, title, fen } = job;
  const orders = () => ordersOf(standIn.world).filter(({ itemId, spec }) => itemId === id && spec === '次');
  const before = orders().length;
  const listing = {
    buyType: 'employment',
    id,
    userId: owner.id,
    productName: title,
    productImage: '',
    price: fen / 100,
    unit: '次',
  };
  await openPage(page, '/order/square', listing);
  const form = screen('/order/square');
  const submit = form.getByRole('button', { name: '提交订单' });
  await submit.tap();
  await expectMessage(page, '请选择服务时间');
  await form.getByRole('button', { name: /服务时间/ }).tap();
  await page.getByRole('radio').nth(2).tap();
  await page.getByRole('radio', { name: '14:00' }).tap();
  await page.getByRole('button', { name: '确定' }).tap();
  const toPayPage = async (yuan: number) => {
    await submit.dblclick();
    await screen('/pay/pay').getByText(`${yuan}.00`).waitFor();
    await page.goBack();
    await form.waitFor();
  };
  // Its price went up since the page was opened.
  const dearer = fen + 5000;
  reprice(standIn.world, job, dearer);
  await submit.tap();
  await expectMessage(page, `现在是¥${dearer / 100}.00`);
  await toPayPage(dearer / 100);
  await toPayPage(dearer / 100);
  expect(orders().length).toBe(before + 1);
  await form.getByRole('button', { name: '增加' }).tap();
  await toPayPage(dearer / 50);
  expect(
    orders()
      .map(({ state }) => state)
      .slice(0, 2),
  ).toEqual([gig.unpaid, gig.cancelled]);
});
