/*
 * Checks what happens to money between orders, payments, balances and listings by calling the
 * shared server functions directly. Each test builds its own world with estate, so no balance
 * carries over. A payment is settled at once or, when world.control.payments is 'late', by a
 * separate call to settle; after that its money can be refunded or passed on. Amounts are in fen,
 * and money returns the balances of buyer, seller and other in that order.
 */
import { expect, test } from 'vitest';
import { addEntry, balanceOf } from '../../../server/shared/ledger.ts';
import { publish } from '../../../server/shared/listings.ts';
import {
  cancelOrder,
  orderFromApp,
  ordersOf,
  payOrder,
  placeOrder,
  refundOrder,
  reprice,
  settleOrder,
  states,
} from '../../../server/shared/orders.ts';
import { confirmPayment, passOn, pay, refund, settle, whenPaid } from '../../../server/shared/payments.ts';
import { type Resident, World } from '../../../server/world.ts';
import type { Json } from '../../../src/app/core/utils/json_value.ts';

/**
 * Buyer and other start with 10,000 fen and the seller with 0. The seller offers one lamp for
 * 3000, and buy places an unpaid order for it, so competing orders for the same lamp are easy to
 * create.
 */
function estate() {
  const world = new World();
  const [buyer, seller, other] = world.residents as [Resident, Resident, Resident];
  for (const one of [buyer, other]) {
    one.payPassword = '123456';
    addEntry(world, one, 'balance', 10_000, { kind: 'RECHARGE', remark: '充值' });
  }
  const lamp = publish(world, seller, {
    kind: 'secondHand',
    title: '台灯',
    text: '',
    pictures: [''],
    place: {} as never,
    fen: 3000,
  });
  const buy = (who: Resident) => {
    const { id: itemId, owner, title, fen } = lamp;
    return placeOrder(world, {
      business: 'secondHand',
      buyer: who,
      seller: owner,
      itemId,
      title,
      picture: '',
      fen,
    });
  };
  const money = () => [buyer, seller, other].map((one) => balanceOf(world, one, 'balance'));
  return { world, buyer, seller, other, lamp, buy, money };
}
const password = '123456';
const { secondHand } = states;

test('a repeated payment request pays once and calls the callback once', () => {
  const { world, buyer, money } = estate();
  const heard: Json[] = [];
  whenPaid(world, 'bill', ({ about }) => heard.push({ about }));
  const bill = {
    payer: buyer,
    purpose: 'bill',
    about: 7,
    subject: '物业费',
    fen: 2500,
    key: '1700000000000',
  };
  const first = pay(world, { ...bill, channel: 'balance' }, password);
  // The same key gives back the same payment object instead of a second payment, so the balance
  // falls once: 10,000 - 2500 = 7500.
  expect(pay(world, { ...bill, channel: 'balance' }, password)).toBe(first);
  // Settling a payment that is already settled must neither take money nor call the callback
  // again.
  settle(world, first);
  // A new key makes this a new request, but bill 7 is already paid, so it is refused on another
  // channel too.
  expect(() => pay(world, { ...bill, key: '1700000000001', channel: 'wechat' })).toThrow('已支付');
  expect(money()[0]).toBe(7500);
  expect(heard).toEqual([{ about: 7 }]);
});

// The second row is one fen above the balance of 10,000, and the third asks for a point from a
// buyer who has none. NaN needs its own row because comparisons such as fen < 0 are false for it.
test.each([
  ['a wrong password', { fen: 100 }, '000000', '支付密码错误'],
  ['an amount above the balance', { fen: 10_001 }, password, '余额不足'],
  ['more points than the buyer has', { fen: 100, points: 1 }, password, '原晶不足'],
  ['a negative amount', { fen: -100 }, password, '支付金额不正确'],
  ['an amount that is no number', { fen: Number.NaN }, password, '支付金额不正确'],
])('a payment with %s is refused', (_, amount, typed, reason) => {
  const { world, buyer, money } = estate();
  whenPaid(world, 'bill', () => undefined);
  const bill = {
    payer: buyer,
    purpose: 'bill',
    about: 7,
    subject: '物业费',
    channel: 'balance',
    ...amount,
  } as const;
  expect(() => pay(world, bill, typed)).toThrow(reason);
  expect(money()[0]).toBe(10_000);
});

test('a refused or late payment changes neither the order nor the balance', () => {
  const { world, buyer, buy, money } = estate();
  const order = buy(buyer);
  world.control.payments = 'refused';
  expect(() => payOrder(world, order, 'balance', password)).toThrow('支付失败');
  world.control.payments = 'late';
  // The refusal before has not used up the order, so it can be paid again. A late payment is only
  // a promise: the 3000 fen leave the balance when it is settled.
  const payment = payOrder(world, order, 'balance', password);
  expect([order.state, money()[0]]).toEqual([secondHand.unpaid, 10_000]);
  settle(world, payment);
  expect([order.state, money()[0]]).toEqual([secondHand.paid, 7000]);
});

test('a thing is sold only once, and a later payment is refunded', () => {
  const { world, buyer, other, lamp, buy, money } = estate();
  // Placing an order does not reserve the lamp, so both residents can hold an unpaid one.
  const [first, second] = [buy(buyer), buy(other)];
  world.control.payments = 'late';
  const [slow, fast] = [first, second].map((order) => payOrder(world, order, 'balance', password));
  // The second order is settled first and gets the lamp, which leaves the first one cancelled.
  // When the slow payment arrives, its buyer still ends with the full 10,000. The seller stays at
  // 0, because paying an order does not yet pay the seller.
  settle(world, fast as never);
  settle(world, slow as never);
  expect([first.state, second.state, lamp.shelf]).toEqual([secondHand.cancelled, secondHand.paid, 'sold']);
  expect(money()).toEqual([10_000, 0, 7000]);
  expect(() => buy(buyer)).toThrow('已售出');
});

test('a payment is refunded once or passed on to the seller once, never both', () => {
  const { world, buyer, seller, buy, lamp, money } = estate();
  const returned = buy(buyer);
  payOrder(world, returned, 'balance', password);
  refundOrder(world, returned);
  expect(() => refundOrder(world, returned)).toThrow('已退款');
  // Settling an order that has been refunded must give the seller nothing. The lamp is on the
  // shelf again, so the same buyer can order it below.
  settleOrder(world, returned);
  expect([money(), lamp.shelf]).toEqual([[10_000, 0, 10_000], 'on']);

  const kept = buy(buyer);
  payOrder(world, kept, 'balance', password);
  settleOrder(world, kept);
  // The repeated call must not pay the seller a second time: the 3000 fen move once.
  settleOrder(world, kept);
  expect(money()).toEqual([7000, 3000, 10_000]);
  // After settling, a refund is taken back from the seller. With 2999 of the 3000 fen left it
  // fails, and with the one fen returned it goes through.
  addEntry(world, seller, 'balance', -1, { kind: 'WITHDRAW', remark: '' });
  expect(() => refundOrder(world, kept)).toThrow('余额不足');
  addEntry(world, seller, 'balance', 1, { kind: 'RECHARGE', remark: '' });
  refundOrder(world, kept);
  expect(money()).toEqual([10_000, 0, 10_000]);
});

test('a payment that arrives after the order was cancelled takes no money', () => {
  const { world, buyer, buy } = estate();
  const order = buy(buyer);
  const payment = payOrder(world, order, 'wechat');
  // The wechat payment is still open here. Cancelling comes before the confirmation, so the
  // payment must end as closed and the order must not come back to life.
  cancelOrder(world, order);
  confirmPayment(world, payment);
  expect([order.state, payment.state]).toEqual([secondHand.cancelled, 'closed']);
});

test('a new price applies to unpaid orders, and a late payment of the old price is not taken', () => {
  const { world, buyer, buy, lamp, money } = estate();
  const order = buy(buyer);
  world.control.payments = 'late';
  const old = payOrder(world, order, 'balance', password);
  // The unpaid order drops from 3000 to 2000, while the open payment is still for 3000. Settling
  // that payment must therefore leave both the order and the balance alone.
  reprice(world, lamp, 2000);
  settle(world, old);
  expect([order.state, order.fen, money()[0]]).toEqual([secondHand.unpaid, 2000, 10_000]);
});

test('ordering and paying in one call creates no order when the payment is refused', () => {
  const { world, other, lamp } = estate();
  const { id: itemId, title, fen } = lamp;
  const cake = { business: 'group', buyer: other, itemId, title, picture: '', fen } as const;
  expect(() => orderFromApp(world, cake, { isPaidNow: true, password: '1' })).toThrow('支付密码错误');
  // An order created before the password was checked would be left behind here. The same purchase
  // then succeeds with the right password.
  expect(ordersOf(world)).toEqual([]);
  expect(orderFromApp(world, cake, { isPaidNow: true, password }).state).toBe(states.group.paid);
});

test('a refund gives back money first, then points, and no more than was paid', () => {
  const { world, buyer, money } = estate();
  addEntry(world, buyer, 'points', 500, { kind: 'TASK_REWARD', remark: '' });
  whenPaid(world, 'bill', () => undefined);
  const bill = { payer: buyer, purpose: 'bill', about: 7, subject: '物业费', fen: 1000, points: 500 };
  const payment = pay(world, { ...bill, channel: 'balance' }, password);
  // Points come on top of fen here, so 1500 were paid in all. Of the 1200, 1000 go back as money
  // and 200 as points. That leaves 300, so 301 is refused, and a refund without an amount returns
  // the rest.
  refund(world, payment, 1200);
  expect([money()[0], balanceOf(world, buyer, 'points')]).toEqual([10_000, 200]);
  expect(() => refund(world, payment, 301)).toThrow('超过可退金额');
  refund(world, payment);
  expect(balanceOf(world, buyer, 'points')).toBe(500);
});

test('a payment can be passed on to several people, but not more than its amount', () => {
  const { world, buyer, seller, other, money } = estate();
  whenPaid(world, 'help', () => undefined);
  const help = { payer: buyer, purpose: 'help', about: 7, subject: '搬花盆', fen: 1000 };
  const payment = pay(world, { ...help, channel: 'balance' }, password);
  passOn(world, payment, seller, 400);
  passOn(world, payment, other, 400);
  // 800 of the 1000 fen are passed on, so 201 is one too many. The refund then returns only the
  // remaining 200, and the buyer ends at 10,000 - 1000 + 200 = 9200.
  expect(() => passOn(world, payment, other, 201)).toThrow('超过已支付金额');
  refund(world, payment);
  expect(money()).toEqual([9200, 400, 10_400]);
});
