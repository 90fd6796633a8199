import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { byId, isSameId, refuse, timeText } from '../domain.ts';
import type { Resident, World } from '../world.ts';
import { catalogueOf, type Shop } from './catalogue.ts';
import { balanceOf, yuan } from './ledger.ts';
import { ordersOf, states } from './orders.ts';
import { paidFor } from './payments.ts';

/** A coupon of a shop. Every resident can claim it once. */
export interface Coupon {
  id: Int64;
  shop: Shop;
  name: string;
  /** Takes `off` fen off prices of at least `from` fen. With `tenths`, the price becomes so many tenths instead. */
  from: number;
  off: number;
  tenths?: number;
  startsAt: number;
  endsAt: number;
}

export interface OwnCoupon {
  id: Int64;
  coupon: Coupon;
  owner: Resident;
  /** The order that it was spent on. */
  orderId?: Int64;
}

interface Coupons {
  all: Coupon[];
  own: OwnCoupon[];
}

const day = 24 * 3_600_000;

export const couponsOf = (world: World): Coupons =>
  world.part('coupons', () => {
    const { shops, products } = catalogueOf(world);
    const all: Coupon[] = shops.flatMap((shop) => {
      const prices = products.filter((one) => one.shop === shop).map(({ specs }) => specs[0].fen);
      // Not above the shop's lowest price, so that every order reaches it: `discounted` doesn't check.
      const from = Math.floor(Math.min(...prices) / 1000) * 1000;
      const coupon = (more: Partial<Coupon>): Coupon => ({
        id: world.newId(),
        shop,
        name: '新客立减券',
        from,
        off: Math.max(100, Math.round(from / 1000) * 100),
        startsAt: world.now() - 3 * day,
        endsAt: world.now() + 27 * day,
        ...more,
      });
      return [
        coupon({}),
        coupon({ name: '邻里九五折券', tenths: 9.5 }),
        coupon({ name: '周年庆八折券', tenths: 8, startsAt: world.now() + 5 * day }),
      ];
    });
    const xiaoman = world.byPhone('13800138000');
    const own = all
      .filter(
        ({ tenths, shop }) => tenths || products.some((one) => one.shop === shop && one.trade === 'service'),
      )
      .map((coupon) => ({ id: world.newId(), coupon, owner: xiaoman }));
    return { all, own };
  });

/** Whether an unpaid or paid order uses the coupon. Cancelling an unpaid order frees it. */
function isSpent(world: World, { orderId }: OwnCoupon): boolean {
  const order = byId(ordersOf(world), orderId);
  if (!order) return false;
  return order.state === states[order.business].unpaid || paidFor(world, 'order', order.id) !== undefined;
}

export const usableCoupons = (world: World, owner: Resident, shopId: unknown): OwnCoupon[] =>
  couponsOf(world).own.filter(
    (one) => one.owner === owner && isSameId(one.coupon.shop.id, shopId) && !isSpent(world, one),
  );

export function claimCoupon(world: World, owner: Resident, id: unknown) {
  const { all, own } = couponsOf(world);
  const coupon = byId(all, id) ?? refuse('优惠券不存在');
  if (own.some((one) => one.owner === owner && one.coupon === coupon)) refuse('已领取过该优惠券');
  own.push({ id: world.newId(), coupon, owner });
}

export const isClaimed = (world: World, owner: Resident, coupon: Coupon) =>
  couponsOf(world).own.some((one) => one.owner === owner && one.coupon === coupon);

export const couponText = ({ id, coupon }: OwnCoupon, now: number) => ({
  id,
  couponsId: coupon.id,
  tenantId: coupon.shop.id,
  coupons: coupon.tenths ?? 0,
  couponsType: coupon.tenths ? 1 : 3,
  state: coupon.startsAt <= now ? 1 : 0,
  productName: coupon.name,
  tenantName: coupon.shop.name,
  startTime: timeText(coupon.startsAt).slice(0, 10),
  endTime: timeText(coupon.endsAt).slice(0, 10),
  ...(!coupon.tenths && { qztMallCoupons: { m: yuan(coupon.from), j: yuan(coupon.off) } }),
});

interface Asked {
  buyer: Resident;
  shopId: unknown;
  fen: number;
  couponId?: unknown;
  usesPoints: boolean;
  /** The sum that the app has shown. The order is refused if it costs something else. */
  shownFen: number;
}

/** The price of an order after its coupon, and the part of it that points pay. */
export function discounted(world: World, { buyer, shopId, fen, couponId, usesPoints, shownFen }: Asked) {
  const isChosen = ({ coupon }: OwnCoupon) => isSameId(coupon.id, couponId);
  const coupon = couponId
    ? (usableCoupons(world, buyer, shopId).find(isChosen) ?? refuse('优惠券已失效，请重新选择'))
    : undefined;
  if (coupon && coupon.coupon.startsAt > world.now()) refuse('活动未开始，请耐心等待');
  const { tenths, off } = coupon?.coupon ?? { off: 0 };
  const due = tenths ? Math.round((fen * Math.round(tenths * 100)) / 1000) : Math.max(0, fen - off);
  const points = usesPoints ? Math.min(due, balanceOf(world, buyer, 'points')) : 0;
  if (due - points !== shownFen) refuse('订单金额已变更，请刷新后重试');
  return { fen: due, points, coupon };
}

/** How much of a sum the resident's points can pay. */
export function pointsQuote(world: World, resident: Resident, fen: number) {
  const points = balanceOf(world, resident, 'points');
  const used = Math.max(0, Math.min(points, fen));
  return { money: yuan(used), loveBean: used, totalBalance: points };
}
