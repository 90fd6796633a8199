import type { Entry } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { toast } from '@/app/core/widgets/toast';
import type { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { mallTracker } from '../local_mall_behavior_tracker';

export class MallCouponSelectController {
  readonly coupons;
  readonly chosen?: Int64;

  constructor(private readonly entry: Entry<'/mall/coupon-select'>) {
    this.chosen = entry.args.chosen;
    this.coupons = new Loaded(entry.args.coupons);
  }

  selectConfirmCoupon = (coupon: LocalMallCouponModel) => {
    if (!coupon.canUse) return toast('活动未开始，请耐心等待');
    mallTracker.recordClick('选择优惠券', { id: coupon.id, name: coupon.productName });
    this.entry.close(coupon);
  };

  useNone = () => this.entry.close('none');
}
