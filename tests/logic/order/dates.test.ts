/*
 * Checks rules that depend on today's date or on typed text: service times, payment deadlines,
 * warnings before confirming, date filters and price entry. The tests that depend on the current
 * time stop the clock at a chosen moment first. Dialogs are mocked to answer no and HTTP goes to a
 * fake transport, so a sent request shows that nobody was asked.
 */
import { expect, test, vi } from 'vitest';
import * as dialogs from '@/app/core/widgets/confirm_dialog';
import { typePrice } from '@/app/core/widgets/price_sheet';
import { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import { MyOrderModel } from '@/app/data/models/order/my_order';
import { EmploymentActions } from '@/app/modules/main_tab/controllers/employment_actions';
import { SoldFilter } from '@/app/modules/main_tab/controllers/sold_filter';
import { OrderActions, secondsToPay } from '@/app/modules/order/my/controllers/order_actions';
import { formatEmploymentServiceTime } from '@/app/modules/order/square/employment_service_time';
import { setHttpTransport } from '@/platform/http_transport';
import { time } from '../time';

test('a service day without a year is never in the past', () => {
  time.stop(new Date(2026, 0, 2, 10));
  const at = (date: string, clock = '9:30') => formatEmploymentServiceTime({ date, time: clock });
  // The time 9:30 has passed at 10:00, yet the year stays: only the day is compared. Yesterday's
  // date moves to the next year.
  expect(at('1月2日')).toBe('2026-01-02 09:30:00');
  expect(at('1月1日')).toBe('2027-01-01 09:30:00');
  // A day that does not exist, an hour of 24 and an empty date all give an empty string.
  expect([at('2月30日'), at('1月3日', '24:00'), at('')]).toEqual(['', '', '']);
});

test('a home service can be paid until its appointment, for a day at most', () => {
  time.stop(new Date(2026, 2, 5, 9));
  const order = MyOrderModel.fromJson({ createTime: '2026-03-05 08:00:00' });
  const left = (deliveryTime: string) => secondsToPay({ ...order, deliveryTime }) / 3600;
  // Created at 8:00 and now 9:00, the order has 23 of its 24 hours left. An appointment at 10:00
  // cuts that to 1 hour; a later or absent one changes nothing.
  expect(['2026-03-05 10:00:00', '2026-03-09 10:00:00', ''].map(left)).toEqual([1, 23, 23]);
});

test('whoever confirms a home service before its time reads that it is still to come', async () => {
  time.stop(new Date(2026, 2, 5, 9));
  const ask = vi.spyOn(dialogs, 'askConfirm').mockResolvedValue(false);
  for (const deliveryTime of ['2026-03-05 14:00:00', '2026-03-05 08:00:00', '']) {
    const order = MyOrderModel.fromJson({ business: 'homeService', deliveryTime });
    await new OrderActions(() => {}).handleAction(order, '确认收货');
  }
  // '还没到' means "not yet here". It must appear only for 14:00, not for a time that has passed or
  // is unknown.
  const warns = ask.mock.calls.map(([{ message }]) => String(message).includes('还没到'));
  expect(warns).toEqual([true, false, false]);
});

test('a worker is asked before accepting a job whose time has passed', async () => {
  time.stop(new Date(2026, 2, 5, 9));
  vi.spyOn(dialogs, 'askConfirm').mockResolvedValue(false);
  const send = vi.fn(async () => ({ status: 200, text: '{"code":200}' }));
  setHttpTransport(send);
  const accept = (serviceTime: string) => {
    const gig = EmploymentReceivedOrderModel.fromJson({ orderId: 7, status: 1, serviceTime });
    return new EmploymentActions(async () => {}).run(gig, '接单');
  };
  await accept('2026-03-04 14:00:00');
  expect(send).not.toHaveBeenCalled();
  await accept('2026-03-05 14:00:00');
  // The dialog would have answered no, so this one request proves that a job still to come is
  // accepted without a question.
  expect(send).toHaveBeenCalledOnce();
});

// The start day goes no further than 28, a day that every month has: 29 February gives 28 January,
// while the 15th in the next test stays the 15th.
test.each([
  [1, '2024-01-28', '2024-02-29'],
  [3, '2023-11-28', '2024-02-29'],
  [6, '2023-08-28', '2024-02-29'],
])('a filter of %i months begins at %s', (months, from, until) => {
  time.stop(new Date(2024, 1, 29));
  const filter = new SoldFilter();
  filter.selectDateFilter(months);
  expect(filter.ofThings).toEqual({
    beginCreateTime: `${from} 00:00:00`,
    endCreateTime: `${until} 23:59:59`,
  });
});

test('chosen dates apply until a period is selected, and one of the two is enough', () => {
  time.stop(new Date(2024, 1, 15));
  const filter = new SoldFilter();
  filter.pickDate('created', 'start', new Date(2024, 0, 9));
  expect(filter.ofThings).toEqual({ beginCreateTime: '2024-01-09 00:00:00', endCreateTime: undefined });
  // An end before the start is stored but marked as invalid. Selecting a period then replaces both
  // dates, which makes the filter valid again.
  filter.pickDate('created', 'end', new Date(2024, 0, 8));
  expect(filter.isValid('created')).toBe(false);
  filter.selectDateFilter(1);
  expect([filter.isValid('created'), filter.ofThings.beginCreateTime]).toEqual([true, '2024-01-15 00:00:00']);
});

// Keys are applied one at a time to the text so far. A leading point gets a 0, a leading 0 gives
// way to the next digit, and a second point and a third decimal are ignored. In the last case the
// tenth digit is dropped, the point is taken, and the 5 after it is dropped too.
test.each([
  ['.5', '0.5'],
  ['07', '7'],
  ['1..234', '1.23'],
  ['1234567890.5', '123456789.'],
])('the keys %s type %s', (keys, text) => {
  expect([...keys].reduce(typePrice, '')).toBe(text);
});
