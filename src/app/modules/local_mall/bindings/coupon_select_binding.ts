import type { Int64 } from '@/app/core/utils/json_value';
import type { MallCoupon } from '@/app/data/models/mall_coupon';
import { CouponSelectController } from '../controllers/coupon_select_controller';
import { CouponSelectPage } from '../views/coupon_select_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** The resident's coupons for a shop. */
    '/mall/coupon-select': { args: { tenantId: Int64; chosen?: Int64 }; result: MallCoupon };
  }
}

export default mallPage(CouponSelectPage, CouponSelectController, 'tenantId');
