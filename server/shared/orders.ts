import { randomInt } from 'node:crypto';
import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { byId, refuse, timeText } from '../domain.ts';
import type { Resident, World } from '../world.ts';
import { catalogueOf } from './catalogue.ts';
import { addEntry } from './ledger.ts';
import { type Listing, listingsOf } from './listings.ts';
import {
  type Channel,
  closePayments,
  type Payment,
  paidFor,
  passOn,
  pay,
  refund,
  refundable,
  whenPaid,
} from './payments.ts';

/** Products of shops, services at home and group buying; odd jobs and used things between residents. */
export type Business = 'store' | 'service' | 'group' | 'gig' | 'secondHand';

/** The numbers of an order's states. Each business has its own. */
export const states = {
  store: { unpaid: 1, paid: 2, used: 3, paidAtCounter: 5, cancelled: 6, reviewed: 7, refunded: 8 },
  service: {
    unpaid: 1,
    paid: 2,
    used: 3,
    refunding: 4,
    cancelled: 6,
    refunded: 8,
    reviewed: 10,
    accepted: 11,
    declined: 12,
    refundRefused: 13,
    gift: 15,
  },
  group: {
    unpaid: 1,
    paid: 2,
    shipped: 3,
    arrived: 4,
    pickedUp: 5,
    refunded: 6,
    cancelled: 7,
    afterSales: 8,
    appealed: 9,
  },
  gig: { unpaid: 0, paid: 1, accepted: 2, finished: 3, confirmed: 4, settled: 5, cancelled: 9, refunded: 9 },
  secondHand: { unpaid: 0, paid: 1, shipped: 2, received: 3, cancelled: 4, refunding: 5, refunded: 6 },
} satisfies Record<Business, Record<string, number>>;

export interface Order {
  id: Int64;
  /** The number that residents read. */
  no: string;
  business: Business;
  buyer: Resident;
  /** A neighbour; shops have none. */
  seller?: Resident;
  /** The product or listing; for payments at a shop's counter, the shop. */
  itemId: Int64;
  shopId?: Int64;
  title: string;
  /** Below /files/. */
  picture: string;
  spec: string;
  count: number;
  fen: number;
  /** The part of `fen` that the buyer pays with points. A point is worth a fen. */
  points: number;
  state: number;
  /** All its states so far. */
  history: { state: number; time: number; note: string }[];
  /** The codes that the buyer shows at the shop or pickup point. */
  codes: string[];
  /** Address, service time, remarks and photos, as the app names them. `gift`: the points that paying earns. */
  more: Json;
}

/** All orders, the latest first. */
export const ordersOf = (world: World): Order[] =>
  world.part('orders', () => {
    whenPaid(world, 'order', (payment) => orderPaid(world, payment));
    return [];
  });

type NewOrder = Pick<Order, 'business' | 'buyer' | 'itemId' | 'title' | 'picture' | 'fen'> & Partial<Order>;

export function placeOrder(world: World, what: NewOrder): Order {
  if (!Number.isSafeInteger(what.fen) || what.fen <= 0) refuse('订单金额不正确');
  if (what.seller === what.buyer) refuse('不能购买自己发布的内容');
  if (!isAvailable(world, what)) refuse('商品已售出或已下架');
  const id = world.newId();
  const { unpaid: state } = states[what.business];
  const order: Order = {
    spec: '',
    count: 1,
    points: 0,
    more: {},
    ...what,
    id,
    no: timeText(world.now()).replace(/\D/g, '') + String(id).slice(-6),
    state,
    history: [{ state, time: world.now(), note: '' }],
    codes: [],
  };
  ordersOf(world).unshift(order);
  return order;
}

/** Finds an order of which `who` is the buyer or seller. Refuses all others. */
export function orderFor(world: World, who: Resident, id: unknown, as?: 'buyer' | 'seller'): Order {
  const order = byId(ordersOf(world), id);
  const mine = order && (as ? order[as] === who : order.buyer === who || order.seller === who);
  return mine ? order : refuse('订单不存在');
}

/** Moves an order to `state`. Refuses unless it is in one of the states `from`. */
export function moveOrder(world: World, order: Order, from: number[], state: number, note = '') {
  if (!from.includes(order.state)) refuse('订单状态已变更，请刷新后重试');
  order.state = state;
  order.history.push({ state, time: world.now(), note });
}

/** When an order came to a state for the first time, as text. */
export const reachedAt = ({ history }: Order, state: number): string => {
  const step = history.find((one) => one.state === state);
  return step ? timeText(step.time) : '';
};

/** Pays the price that the order has on the server. `password` is the decrypted one. */
export function payOrder(world: World, order: Order, channel: Channel, password?: string): Payment {
  if (order.state !== states[order.business].unpaid) refuse('订单已支付或已失效');
  if (!isAvailable(world, order)) refuse('商品已售出或已下架');
  const { buyer: payer, title: subject, id: about, fen, points } = order;
  return pay(
    world,
    { payer, purpose: 'order', about, subject, fen: fen - points, points, channel },
    password,
  );
}

/** Places an order. With `isPaidNow`, the balance pays it at once; otherwise the app pays it with another call. */
export const orderFromApp = (
  world: World,
  what: NewOrder,
  { isPaidNow, password }: { isPaidNow: boolean; password: unknown },
): Order => (isPaidNow ? orderAndPay(world, what, String(password)) : orderUnpaid(world, what));

/** If points cover the whole price, they pay it at once. */
function orderUnpaid(world: World, what: NewOrder): Order {
  const order = placeOrder(world, what);
  if (order.fen === order.points) payOrder(world, order, 'wechat');
  return order;
}

/** If the payment is refused, the order is removed again. */
function orderAndPay(world: World, what: NewOrder, password: string): Order {
  const order = placeOrder(world, what);
  try {
    payOrder(world, order, 'balance', password);
    return order;
  } catch (refusal) {
    const all = ordersOf(world);
    all.splice(all.indexOf(order), 1);
    throw refusal;
  }
}

/** Changes the price of a listing, and of unpaid orders for it if it is a used thing. */
export function reprice(world: World, listing: Listing, fen: number) {
  if (!Number.isSafeInteger(fen) || fen <= 0) refuse('价格不正确');
  // The app sends the price with every change. If it is the same, payments under way stay open.
  if (fen === listing.fen) return;
  for (const order of ordersOf(world)) {
    const { unpaid } = states[order.business];
    if (order.business !== 'secondHand' || order.itemId !== listing.id || order.state !== unpaid) continue;
    closePayments(world, order.id);
    // The order's price includes shipping, which stays the same.
    order.fen += fen - listing.fen;
  }
  listing.fen = fen;
}

/** Cancels an order that is unpaid, or paid but not yet under way. Refunds what has been paid. */
export function cancelOrder(world: World, order: Order, note = '') {
  const { unpaid, paid, cancelled } = states[order.business];
  moveOrder(world, order, [unpaid, paid], cancelled, note);
  closePayments(world, order.id);
  giveBack(world, order);
}

/** Refunds an order in full and ends it. What the seller has already received is taken from their balance. */
export function refundOrder(world: World, order: Order, note = '') {
  const payment = paidFor(world, 'order', order.id);
  if (order.seller && payment?.passedOn) {
    const why = { kind: 'REFUND', remark: `退款给买家：${order.title}`, about: order.id } as const;
    addEntry(world, order.seller, 'balance', -payment.passedOn, why);
    payment.passedOn = 0;
  }
  if (!payment || !refundable(payment)) refuse('订单未支付或已退款');
  moveOrder(world, order, [order.state], states[order.business].refunded, note);
  giveBack(world, order);
}

/** Passes the buyer's money on to the seller. Does nothing if that has been done. */
export function settleOrder(world: World, order: Order) {
  const payment = paidFor(world, 'order', order.id);
  if (order.seller && payment && refundable(payment)) passOn(world, payment, order.seller);
}

/** The used thing that an order is for. Orders of other businesses have none. */
const thingOf = (world: World, { business, itemId }: Pick<Order, 'business' | 'itemId'>) =>
  business === 'secondHand' ? byId(listingsOf(world), itemId) : undefined;

/** Used things are sold once, and sellers can withdraw them. */
const isAvailable = (world: World, order: Pick<Order, 'business' | 'itemId'>) =>
  order.business !== 'secondHand' || thingOf(world, order)?.shelf === 'on';

/** Updates how many have been sold, and the stock of goods. Services don't run out. */
function countSold(world: World, { itemId, spec }: Order, count: number) {
  const product = byId(catalogueOf(world).products, itemId);
  if (!product) return;
  product.sold += count;
  if (product.trade === 'service') return;
  for (const one of product.specs) if (one.name === spec) one.stock -= count;
}

/** Refunds what is left of an order's payment, and offers what it was for again. */
function giveBack(world: World, order: Order) {
  const payment = paidFor(world, 'order', order.id);
  if (!payment) return;
  countSold(world, order, -order.count);
  if (refundable(payment)) refund(world, payment);
  const thing = thingOf(world, order);
  if (thing?.shelf === 'sold') thing.shelf = 'on';
}

function orderPaid(world: World, payment: Payment) {
  const order = byId(ordersOf(world), payment.about) as Order;
  const { unpaid, paid, cancelled } = states[order.business];
  if (!isAvailable(world, order)) {
    // Somebody else has bought it, or the seller has withdrawn it, while this payment was under way.
    moveOrder(world, order, [unpaid], cancelled, '商品已售出，已退款');
    return refund(world, payment);
  }
  moveOrder(world, order, [unpaid], paid);
  countSold(world, order, order.count);
  const { title: remark, id, buyer, more } = order;
  const gift = Number(more.gift ?? 0);
  if (gift) addEntry(world, buyer, 'points', gift, { kind: 'PAYMENT', remark, about: id });
  const thing = thingOf(world, order);
  if (thing) thing.shelf = 'sold';
  order.codes = codesFor(order);
}

/** A shop's goods have a code each. A group order has one for all. */
function codesFor({ business, count }: Order): string[] {
  const length = business === 'store' ? count : Number(business === 'group');
  return Array.from({ length }, () => String(randomInt(1e11, 1e12)));
}
