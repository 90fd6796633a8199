import { expect, test } from 'vitest';
import { activitiesOf } from '../../server/shared/activities.ts';
import { billsOf, openFen } from '../../server/shared/bills.ts';
import { paymentsOf } from '../../server/shared/payments.ts';
import { xiaoman, zhou } from '../residents.ts';
import { expectMessage, openApp, openPage, returnToApp, withBrowser } from './app.ts';

withBrowser();

const hub = '/square/community/home';
const billPage = '/square/community/property-payment/detail';

test('a bill is paid only once when the app restarts during the payment', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: hub });
  const openBill = async () => {
    await screen(hub).getByRole('tab', { name: '物业缴费' }).tap();
    await screen(hub).getByText('公共能耗费').first().tap();
    await screen(billPage).waitFor();
  };
  await openBill();
  await page.getByRole('radio', { name: '支付宝支付' }).tap();
  await page.getByRole('button', { name: '立即支付' }).dblclick();
  await page.getByRole('button', { name: '付款', exact: true }).waitFor();

  await page.reload();
  await screen('/main/tab').waitFor();
  await openPage(page, hub);
  await openBill();
  await page.getByText('支付结果尚未确认').waitFor();
  expect(await page.getByRole('radio', { name: '微信支付' }).isDisabled()).toBe(true);
  await page.getByRole('button', { name: '继续支付' }).tap();
  await page.getByRole('button', { name: '付款', exact: true }).tap();
  await expectMessage(page, '物业费支付成功');
  await screen(hub).getByRole('tab', { name: '已缴费' }).tap();
  await screen(hub).getByText('公共能耗费').first().waitFor();

  const payments = paymentsOf(standIn.world).all.filter(({ purpose }) => purpose === 'bill');
  expect(payments.map(({ state }) => state)).toEqual(['paid']);
  const bill = billsOf(standIn.world).find(({ id }) => id === payments[0]?.about);
  expect(bill && openFen(bill)).toBe(0);
});

test('a repair request whose response is lost is sent only once, and an unsent form keeps its text', async () => {
  const { page, screen, standIn } = await openApp({ as: zhou, at: hub });
  const report = '/square/community/maintenance-request/report';
  const other = await openApp({ as: zhou, at: hub });
  await other.page.getByRole('tab', { name: '物业报修' }).tap();
  await other.page.getByText('未处理').first().waitFor();
  await page.getByRole('tab', { name: '物业报修' }).tap();
  await page.getByRole('button', { name: '我要报修' }).tap();
  const fill = async () => {
    await screen(report).getByRole('button', { name: '故障类型' }).tap();
    await page.getByRole('button', { name: '管道电路' }).tap();
    await page.getByLabel('报修地址').fill(' 2栋501 ');
  };
  await fill();
  await page.goBack();
  await page.getByRole('button', { name: '我要报修' }).tap();
  await page.getByLabel('报修详情').fill('水龙头滴水');
  const send = screen(report).getByRole('button', { name: '提交' });
  // The request arrives, but its response is lost, and the app's check whether it arrived fails, too.
  standIn.control.next('community/repairOrder', { loseResponse: true });
  standIn.control.next('community/repairOrder/list', {});
  standIn.control.next('community/repairOrder/list', { status: 502 });
  await send.tap();
  await expectMessage(page, '网络连接失败');
  await page.goBack();
  await page.getByRole('button', { name: '我要报修' }).tap();
  await send.dblclick();
  await screen(hub).getByText('水龙头滴水').waitFor();
  // Returning to the app refreshes the list.
  await returnToApp(other.page);
  await other.screen(hub).getByText('水龙头滴水').waitFor();
  await other.page.close();
  const sent = standIn.control.requestsTo('community/repairOrder').map(({ body }) => body);
  expect(sent).toEqual([
    expect.objectContaining({ faultType: '管道电路', address: '2栋501', images: '', status: null }),
  ]);
  await page.getByRole('button', { name: '我要报修' }).tap();
  expect(await page.getByLabel('报修地址').inputValue()).toBe('');

  // The same fault is reported again, but doesn't arrive. The app must not take the first request for this one.
  await fill();
  await page.getByLabel('报修详情').fill('水龙头滴水');
  standIn.control.next('community/repairOrder', { loseRequest: true });
  await send.tap();
  await expectMessage(page, '网络连接失败');
  expect(await page.getByLabel('报修详情').inputValue()).toBe('水龙头滴水');

  // The form can't be left while the request is being sent, or it could be sent twice.
  const answer = standIn.control.hold('community/repairOrder');
  await send.tap();
  await expect.poll(() => standIn.control.requestsTo('community/repairOrder')).toHaveLength(3);
  await page.goBack();
  expect(await page.evaluate('nav.current')).toBe(report);
  answer();
  await screen(hub).waitFor();

  // Unsent feedback on one repair isn't shown for another.
  const feedback = '/square/community/maintenance-request/feedback';
  for (const id of ['1', '2']) {
    await openPage(page, feedback, { id });
    const text = screen(feedback).getByRole('textbox');
    expect(await text.inputValue()).toBe('');
    await text.fill('还在漏水');
    await page.goBack();
    await screen(feedback).waitFor({ state: 'detached' });
  }
});

test('a refused sign-up for an activity keeps the form, and an accepted one closes it', async () => {
  const { page, screen, standIn } = await openApp({ as: xiaoman, at: hub });
  const activity = activitiesOf(standIn.world).find(({ title }) => title === '邻里草地野餐');
  activity?.signUps.splice(0);
  await page.getByRole('tab', { name: '社区活动' }).tap();
  // Checks that a resident can scroll here: Playwright's taps also reach what no finger could scroll to.
  const first = screen(hub).getByText('广场太极晨练');
  await first.hover();
  await page.mouse.wheel(0, 300);
  await expect.poll(async () => (await first.boundingBox())?.y).toBeLessThan(0);
  await screen(hub).getByText('邻里草地野餐').tap();
  await page.getByRole('button', { name: '报名' }).tap();
  await page.getByLabel('报名人姓名').fill('林小满');
  await page.getByLabel('联系方式').fill(xiaoman);
  await page.getByLabel('楼栋号-房号').fill('3栋-602');
  await page.getByLabel('参与人数').fill('999');
  await page.getByRole('button', { name: '保存' }).tap();
  await expectMessage(page, '名额不足');
  // The form also survives a restart.
  await page.reload();
  await screen('/main/tab').waitFor();
  await openPage(page, hub);
  await page.getByRole('tab', { name: '社区活动' }).tap();
  await screen(hub).getByText('邻里草地野餐').tap();
  await page.getByRole('button', { name: '报名' }).tap();
  expect(await page.getByLabel('报名人姓名').inputValue()).toBe('林小满');
  await page.getByLabel('参与人数').fill('2');
  // The server takes it, but its answer doesn't arrive.
  standIn.control.next('community/orgActivityMember', { loseResponse: true });
  await page.getByRole('button', { name: '保存' }).dblclick();
  await screen(hub).waitFor();

  // Her father has no phone. That she takes part herself doesn't prove that his sign-up has arrived.
  await screen(hub).getByText('邻里草地野餐').tap();
  await page.getByRole('button', { name: '报名' }).tap();
  await page.getByRole('button', { name: '继续报名' }).tap();
  await page.getByLabel('报名人姓名').fill('林建国');
  await page.getByLabel('联系方式').fill(xiaoman);
  await page.getByLabel('楼栋号-房号').fill('5栋-101');
  await page.getByLabel('参与人数').fill('1');
  standIn.control.next('community/orgActivityMember', { loseRequest: true });
  await page.getByRole('button', { name: '保存' }).tap();
  await expectMessage(page, '网络');
  await page.getByRole('button', { name: '保存' }).tap();
  await screen(hub).waitFor();
  expect(activity?.signUps.filter(({ resident }) => resident.phone === xiaoman)).toMatchObject([
    { people: 2, name: '林小满' },
    { people: 1, name: '林建国' },
  ]);
});
