import { beforeEach, expect, test, vi } from 'vitest';
import { nav } from '@/app/core/navigation/navigator';
import { billLists } from '@/app/core/navigation/open_lists';
import * as toasts from '@/app/core/widgets/toast';
import { PropertyPaymentItem } from '@/app/data/models/property_payment';
import { getPropertyBillList } from '@/app/data/providers/property_payment';
import { SquareCommunityPropertyPaymentDetailController } from '@/app/modules/square/community/property_payment/detail/controllers/square_community_property_payment_detail_controller';
import type { ScriptedWechat } from '@/platform/scripted_payments';
import { billsOf, openFen } from '../../../server/shared/bills.ts';
import { addEntry } from '../../../server/shared/ledger.ts';
import { paymentsOf, settle } from '../../../server/shared/payments.ts';
import { openBlankPages } from '../blank_pages.ts';
import { entryOf } from '../entry_of.ts';
import { eventually } from '../eventually.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';
import { payInWechat, startWithWechat } from '../wechat.ts';

withServer();

let wechat: ScriptedWechat;
const orders = 'property/billing/user/payments';
const keys = () => server.control.requestsTo(orders).map(({ body }) => body.idempotencyKey);
const paid = () =>
  paymentsOf(server.world).all.filter(({ purpose, state }) => purpose === 'bill' && state === 'paid');

beforeEach(() => {
  wechat = startWithWechat();
  signIn(xiaoman);
});

/** The page of the newest open bill, as a resident opens it. */
async function visit(knowsPoints = true) {
  const [bill] = (await getPropertyBillList('UNPAID', 1, 20)).rows;
  const close = vi.fn();
  const entry = entryOf<'/square/community/property-payment/detail'>(bill, { close });
  const page = new SquareCommunityPropertyPaymentDetailController(entry);
  page.onInit();
  await eventually(() =>
    expect([page.isBusy, page.maxCrystalDeductionCents > 0]).toEqual([false, knowsPoints]),
  );
  return { page, close, entry };
}

const payAndReturn = (page: SquareCommunityPropertyPaymentDetailController, errCode: number) =>
  payInWechat(wechat, () => page.onPayTap(), errCode);

test('a payment that the end of the app interrupted continues unchanged, and is made once', async () => {
  const { page: first } = await visit();
  first.toggleCrystal(true);
  first.onPayTap();
  first.onPayTap();
  await eventually(() => expect(wechat.payments).toHaveLength(1));

  const { page, close } = await visit();
  page.selectPaymentMethod('alipay');
  page.toggleCrystal(false);
  expect([page.paymentMethod, page.useCrystal]).toEqual(['wechat', true]);
  const [payment] = paymentsOf(server.world).all.filter(({ purpose }) => purpose === 'bill');
  if (payment) settle(server.world, payment);
  await page.onPayTap();
  expect(close).toHaveBeenCalledOnce();
  expect([keys().length, wechat.payments.length, paid().length]).toEqual([1, 1, 1]);
});

test('an order whose response got lost is requested again with the same key', async () => {
  const { page } = await visit();
  server.control.next(orders, { loseResponse: true });
  await page.onPayTap();
  // The phone may have no WeChat, so the other payment method has to stay available.
  expect([page.statusMessage.includes('重试将复用同一订单'), page.paymentOptionsEditable]).toEqual([
    true,
    true,
  ]);
  await payAndReturn(page, -2);
  expect(new Set(keys()).size).toBe(1);
  expect(paymentsOf(server.world).all.filter(({ purpose }) => purpose === 'bill')).toHaveLength(1);
});

test('after a cancelled payment, only changed choices make a new order', async () => {
  const { page } = await visit();
  await payAndReturn(page, -2);
  page.toggleCrystal(true);
  expect(page.statusMessage).toContain('按新的选择创建订单');
  page.toggleCrystal(false);
  await payAndReturn(page, -2);
  page.toggleCrystal(true);
  await payAndReturn(page, -2);
  const [first, second, third] = keys();
  expect([second === first, third === first]).toEqual([true, false]);
});

test('a bill counts as paid only when the server says so', async () => {
  const { page, close } = await visit();
  await payAndReturn(page, 0);
  expect([page.settled, close.mock.calls.length, page.paymentOptionsEditable]).toEqual([false, 0, false]);
  const [payment] = paymentsOf(server.world).all.filter(({ purpose }) => purpose === 'bill');
  if (payment) settle(server.world, payment);
  await page.checkPaymentResult();
  expect(page.settled).toBe(true);
});

test('a failed try leaves the options locked while an earlier payment may have succeeded', async () => {
  const { page } = await visit();
  await payAndReturn(page, -1);
  expect(page.paymentOptionsEditable).toBe(true);
  await payAndReturn(page, 0);
  await payAndReturn(page, -1);
  await payAndReturn(page, -2);
  server.control.next(orders, { envelope: { code: 500, msg: '系统繁忙' } });
  await page.onPayTap();
  expect([page.statusMessage, page.paymentOptionsEditable]).toEqual([
    '温馨提示:系统繁忙。可查询结果或重试，重试将复用同一订单。',
    false,
  ]);
});

test('a payment that is cancelled in WeChat after a restart unlocks the payment options', async () => {
  (await visit()).page.onPayTap();
  await eventually(() => expect(wechat.payments).toHaveLength(1));
  const restarted = startWithWechat();
  expect((await visit()).page.paymentOptionsEditable).toBe(false);
  restarted.reply({ type: 'pay', errCode: -2, prepayId: wechat.payments[0]?.prepayId ?? '' });
  const { page } = await visit();
  expect([page.paymentOptionsEditable, page.statusMessage]).toEqual([
    true,
    '上次支付没有完成，可以继续支付。',
  ]);
});

/** Pays half of the newest open bill, or another `share`, in cash outside the app. */
function payElsewhere(share = 0.5) {
  const [bill] = billsOf(server.world).filter((one) => one.owner.phone === xiaoman && openFen(one) > 0);
  if (!bill) throw new Error('everything is paid');
  bill.receipts.push({ fen: Math.floor(openFen(bill) * share), method: 'CASH', time: server.world.now() });
}
/** The sum of the latest order, in fen. */
const charged = () => paymentsOf(server.world).all.findLast(({ purpose }) => purpose === 'bill')?.fen;

test('WeChat charges the sum on the page, even if a part was paid elsewhere or a payment is still open', async () => {
  const { page: first } = await visit();
  const before = first.payableCents;
  await payAndReturn(first, -2);
  payElsewhere();
  const { page } = await visit();
  expect(page.payableCents).toBe(before - Math.floor(before / 2));
  page.onPayTap();
  await eventually(() => expect(wechat.payments).toHaveLength(2));
  expect([charged(), new Set(keys()).size]).toEqual([page.payableCents, 2]);

  payElsewhere();
  const { page: again } = await visit();
  expect(again.payableCents).toBe(charged());
  again.onPayTap();
  await eventually(() => expect(wechat.payments).toHaveLength(3));
  expect(new Set(keys()).size).toBe(2);
});

test('an open page shows the new sum before it charges, when a part was paid elsewhere', async () => {
  const { page } = await visit();
  const before = page.payableCents;
  payElsewhere();
  await page.onPayTap();
  expect([page.payableCents, keys()]).toEqual([before - Math.floor(before / 2), []]);
  await payAndReturn(page, -2);
  expect(charged()).toBe(page.payableCents);
});

test('a bill that was paid elsewhere while its page was open is not ordered', async () => {
  const { page, close } = await visit();
  payElsewhere(1);
  await page.onPayTap();
  expect([page.statusMessage, close.mock.calls.length, keys()]).toEqual(['账单已缴清，无需再支付', 1, []]);
});

test('when points have been spent elsewhere, a new order is made with the sum on the page', async () => {
  const { page: first } = await visit();
  first.toggleCrystal(true);
  await payAndReturn(first, -2);
  const owner = signIn(xiaoman);
  addEntry(server.world, owner, 'points', -100, { kind: 'POINTS_PAY_DEDUCT', remark: '', about: 1 });
  const { page } = await visit();
  await payAndReturn(page, -2);
  expect([charged(), new Set(keys()).size]).toEqual([page.payableCents, 2]);
});

test('an order keeps its points even if they fail to load on the next visit', async () => {
  const { page: first } = await visit();
  first.toggleCrystal(true);
  await payAndReturn(first, -2);
  server.control.next('pay/wallet/balance', { status: 502 });
  const { page } = await visit(false);
  const shown = page.payableCents;
  await payAndReturn(page, -2);
  const asked = paymentsOf(server.world).all.at(-1)?.fen;
  expect([asked, page.payableCents]).toEqual([shown, shown]);
});

test('leaving the page before WeChat opens makes no order', async () => {
  await openBlankPages('/test/bills', '/test/bill');
  nav.push('/test/bill');
  const { page } = await visit();
  const done = page.onPayTap();
  nav.pop();
  await done;
  expect([keys().length, wechat.payments.length, page.statusMessage]).toEqual([0, 0, '']);
});

test('a payment that failed for an expired sign-in leaves the payment options unlocked', async () => {
  const { page } = await visit();
  server.control.next(orders, { envelope: { code: 401, msg: '' } });
  await page.onPayTap();
  signIn(xiaoman);
  expect((await visit()).page.paymentOptionsEditable).toBe(true);
});

test.each([
  ['its page was left', 0, true],
  ['WeChat refuses it', -1, false],
])('a paid bill is reported and shown as paid although %s', async (_, errCode, hasLeft) => {
  const { page, close, entry } = await visit();
  const said = vi.spyOn(toasts, 'toast');
  const refresh = vi.spyOn(billLists, 'refreshActiveLists');
  const done = page.onPayTap();
  await eventually(() => expect(wechat.payments).toHaveLength(1));
  if (hasLeft) nav.close(entry);
  const payment = paymentsOf(server.world).all.findLast(({ purpose }) => purpose === 'bill');
  if (payment) settle(server.world, payment);
  wechat.reply({ type: 'pay', errCode, prepayId: wechat.payments[0]?.prepayId ?? '' });
  await done;
  expect([said.mock.lastCall, page.canPay]).toEqual([['物业费支付成功'], false]);
  expect(refresh.mock.calls.length + close.mock.calls.length).toBe(1);
});

test('an expired order is forgotten', async () => {
  const { page } = await visit();
  server.control.next(orders, {
    envelope: { code: 200, data: { sourceOrderNo: 'WY1', paymentStatus: 'expired' } },
  });
  await page.onPayTap();
  expect([page.statusMessage, page.pendingRequest]).toEqual([
    '支付订单已关闭或失败，请重新选择后支付。',
    undefined,
  ]);
  expect((await visit()).page.statusMessage).toBe('');
});

test.each([
  [{ displayStatus: '已结清', paymentStatus: 'UNPAID' }, true, '已结清'],
  [{ displayStatus: 'OVERDUE', paymentStatus: 'PAID' }, false, '已逾期'],
  [{ paymentStatus: 'paid' }, true, '已缴费'],
  [{ displayStatus: '待审核' }, false, '待审核'],
])('reads the payment status of the bill %o', (json, paid, paymentStatusText) =>
  expect(PropertyPaymentItem.fromJson(json)).toMatchObject({ paid, paymentStatusText }),
);

test.each([
  [{ displayAmount: 0, outstandingAmount: 80 }, 0],
  [{ outstandingAmount: 0, receivableAmount: '120.5' }, 12_050],
  [{ displayAmount: 'abc', outstandingAmount: 19.9 }, 1990],
  [{ outstandingAmount: 210.565 }, 21_056],
])('reads the sum of the bill %o', (json, fen) => expect(PropertyPaymentItem.fromJson(json).fen).toBe(fen));
