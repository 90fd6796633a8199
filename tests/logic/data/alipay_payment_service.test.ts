import { expect, test, vi } from 'vitest';
import type { PaymentResult } from '@/app/data/models/payment_result';
import { startAlipayPayment } from '@/app/data/services/alipay_payment_service';
import { wait } from '@/platform/clock';
import { time } from '../time.ts';

const pay = (
  reply: Promise<{ resultStatus: string }>,
  order = 'app_id=1&sign=2',
  onReply?: (result: PaymentResult) => void,
) => startAlipayPayment(order, onReply, { isInstalled: async () => true, pay: () => reply });

test.each([
  ['9000', 'paid'],
  ['6001', 'cancelled'],
  ['8000', 'pending'],
  ['6004', 'pending'],
  ['4000', 'refused'],
])('status %s is %s, even after ten minutes in Alipay', async (resultStatus, outcome) => {
  time.stop();
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: true }));
  const payment = pay(wait(600_000).then(() => ({ resultStatus })));
  await time.advance(600_000);
  expect(await payment).toMatchObject({ outcome });
  vi.unstubAllGlobals();
});

test('says why Alipay could not be opened', async () => {
  const refused = (message: string) => ({ outcome: 'refused', message });
  const paid = Promise.resolve({ resultStatus: '9000' });
  expect(await pay(paid, ' null ')).toEqual(refused('获取支付宝支付参数失败'));
  expect(await pay(Promise.reject(new Error('unavailable')))).toEqual(refused('支付宝支付拉起失败'));
});

test('a payment without a reply is pending, and a late reply still reaches the callback', async () => {
  time.stop();
  let come = (_: { resultStatus: string }) => {};
  const reply = new Promise<{ resultStatus: string }>((resolve) => {
    come = resolve;
  });
  const heard: string[] = [];
  const payment = pay(reply, undefined, ({ outcome }) => heard.push(outcome));
  await time.advance(90_000);
  expect(await payment).toMatchObject({ outcome: 'pending' });
  expect(heard).toEqual([]);
  come({ resultStatus: '6001' });
  await time.settle();
  expect(heard).toEqual(['cancelled']);
});
