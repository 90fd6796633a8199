import type { Entry } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { toast } from '@/app/core/widgets/toast';
import type { MallCoupon } from '@/app/data/models/mall_coupon';
import { getLocalMallMemberCoupons } from '@/app/data/providers/mall_order';

export class CouponSelectController {
  readonly coupons;
  readonly chosen?: Int64;

  constructor(private readonly entry: Entry<'/mall/coupon-select'>) {
    this.chosen = entry.args.chosen;
    this.coupons = new Loaded(() => getLocalMallMemberCoupons(entry.args.tenantId));
  }

  choose = (coupon: MallCoupon) =>
    coupon.canUse ? this.entry.close(coupon) : toast('活动未开始，请耐心等待');
}
