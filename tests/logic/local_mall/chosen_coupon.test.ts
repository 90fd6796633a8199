import { afterEach, beforeEach, expect, test } from 'vitest';
import { getLocalMallMemberCoupons } from '@/app/data/providers/mall_order';
import { ChosenCoupon } from '@/app/modules/local_mall/controllers/chosen_coupon';
import { couponsOf } from '../../../server/shared/coupons.ts';
import type { StandIn } from '../../../server/stand_in.ts';
import { signIn, startServer, stopServer, xiaoman } from '../stand_in';

let server: StandIn;
beforeEach(async () => {
  server = await startServer();
});
afterEach(stopServer);

test('after a refusal an order does without a coupon that was used on another phone, and keeps any other', async () => {
  const owner = signIn(xiaoman);
  const { own } = couponsOf(server.world);
  const shopId = own.find((one) => one.owner === owner)?.coupon.shop.id ?? 0;
  const coupon = new ChosenCoupon(() => shopId);
  const [value] = (await getLocalMallMemberCoupons(shopId)).filter(({ canUse }) => canUse);
  const left = async () => {
    coupon.value = value;
    await coupon.renew();
    return coupon.value;
  };
  expect(await left()).toBe(value);
  server.control.next('api/member/coupons/memberCouponsList', { drop: true });
  expect(await left()).toBe(value);
  own.splice(0);
  expect(await left()).toBeUndefined();
});
