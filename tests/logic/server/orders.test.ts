/*
 * Sends the app's own order requests to the test server and checks who may change an order and in
 * which state. The orders are picked from the server's world by kind, state and resident, and
 * signIn decides in whose name the following requests go out. Successful requests change the order
 * for the steps after them, so the sequence within a test matters.
 */
import { expect, test, vi } from 'vitest';
import { DioHttp } from '@/app/core/utils/dio_http';
import { orderStatuses } from '@/app/data/models/order/my_order';
import { SecondhSoldOrderModel } from '@/app/data/models/order/secondh_sold_order';
import {
  acceptEmploymentReceivedOrder,
  confirmEmploymentOrderComplete,
} from '@/app/data/providers/employment';
import {
  addHomeServiceRefund,
  confirmSecondHandOrderReceiveRequest,
  deleteMyOrder,
  getMyOrderDetail,
  getMyOrderList,
} from '@/app/data/providers/my_order';
import { agreeSecondhRefund, updateSecondhOrderShipment } from '@/app/data/providers/secondh';
import { balanceOf } from '../../../server/shared/ledger.ts';
import { type Order, states } from '../../../server/shared/orders.ts';
import { findOrder } from '../../find_order.ts';
import { chen, server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

const { store, service, gig, secondHand } = states;

test('the app and the server have the same numbers for the states of an order', () => {
  // The app has its own names for two states: paid is unused for the mall and booked for home
  // services. They are renamed here so that the numbers can be compared; refunded of a gig is left
  // out of the comparison.
  const { paid: unused, ...mall } = store;
  const { paid: booked, ...homeService } = service;
  const { refunded: _, ...employment } = gig;
  expect(orderStatuses).toMatchObject({
    mall: { unused, ...mall },
    homeService: { booked, ...homeService },
    employment,
    secondHand,
  });
});

/** The order as it is listed for its seller. */
const sold = ({ id, state: status }: Order) => SecondhSoldOrderModel.fromJson({ id, status });

test('only the seller can ship and refund, only the buyer can confirm, each only in the right state', async () => {
  const unsent = findOrder(server.world, 'secondHand', secondHand.paid, { seller: xiaoman });
  const wanted = findOrder(server.world, 'secondHand', secondHand.refunding, { seller: xiaoman });
  const job = findOrder(server.world, 'gig', gig.paid, { seller: xiaoman });
  // Somebody who is not the seller is told that the order does not exist, rather than that the
  // step is not allowed.
  signIn(chen);
  for (const data of [
    { orderId: unsent.id, orderStatus: secondHand.shipped },
    { orderId: wanted.id, orderStatus: secondHand.refunded },
  ])
    await expect(DioHttp.put('community/SecondHandOrder', { data })).rejects.toThrow('订单不存在');
  await expect(acceptEmploymentReceivedOrder(job.id)).rejects.toThrow('订单不存在');
  signIn(unsent.buyer.phone);
  // The buyer is the right person to confirm, but nothing has been shipped yet, so the message is
  // about the state instead.
  await expect(confirmSecondHandOrderReceiveRequest({ id: unsent.id })).rejects.toThrow('订单状态已变更');
  const seller = signIn(xiaoman);
  await expect(confirmEmploymentOrderComplete(job.id)).rejects.toThrow('订单不存在');
  // The response to the first shipping request gets lost, yet the update must still succeed for
  // the seller. The order counts as shipped from then on, so a second tracking number is refused.
  server.control.next('community/SecondHandOrder', { loseResponse: true });
  await updateSecondhOrderShipment(sold(unsent), { trackingNumber: 'SF1' });
  await expect(updateSecondhOrderShipment(sold(unsent), { trackingNumber: 'SF2' })).rejects.toThrow(
    '订单状态已变更',
  );
  // Agreeing to the refund, and repeating it, must leave the seller's balance as it is.
  const before = balanceOf(server.world, seller, 'balance');
  await agreeSecondhRefund(sold(wanted));
  await expect(agreeSecondhRefund(sold(wanted))).rejects.toThrow('订单状态已变更');
  expect(balanceOf(server.world, seller, 'balance')).toBe(before);
});

test('a shop accepts a refund after a minute, and only then the order can be deleted', async () => {
  const order = findOrder(server.world, 'service', service.accepted, { buyer: xiaoman });
  signIn(xiaoman);
  const { id: orderId, fen, points } = order;
  const refund = {
    ...{
      orderId,
      orderStatus: service.accepted,
      refundType: 1,
      refundContent: '临时有事',
      phone: xiaoman,
      pathList: [],
    },
    refundMoney: (fen - points) / 100,
  };
  await expect(addHomeServiceRefund({ ...refund, refundMoney: 1 })).rejects.toThrow('退款金额已变更');
  await addHomeServiceRefund(refund);
  // Asks the server again on each call and so sees the state change with time, while waiting keeps
  // the state of the first answer.
  const shown = async () => {
    const { rows } = await getMyOrderList('homeService', 8, 1, 10);
    return rows.find(({ id }) => id === order.id) ?? expect.fail('the order is not among the refunds');
  };
  const waiting = await shown();
  expect(waiting.orderStatus).toBe(service.refunding);
  await expect(deleteMyOrder(waiting)).rejects.toThrow('该订单无法删除');
  // One second more than the minute that the shop takes. Only the clock of the server's world is
  // moved; no real time passes.
  const now = Date.now() + 61_000;
  vi.spyOn(server.world, 'now').mockImplementation(() => now);
  expect((await shown()).orderStatus).toBe(service.refunded);
  // The same object was refused above and still says refunding, so the server's current state
  // decides, not the one the app holds.
  await deleteMyOrder(waiting);
  await expect(getMyOrderDetail(waiting)).rejects.toThrow('订单不存在');
});
