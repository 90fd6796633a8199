import type { Int64 } from '@/app/core/utils/json_value';
import type { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { MallCouponSelectController } from '../controllers/mall_coupon_select_controller';
import { MallCouponSelectPage } from '../views/mall_coupon_select_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** The resident's coupons for a shop, with the one that an unpaid order of the same holds. */
    '/mall/coupon-select': {
      args: {
        tenantId: Int64;
        chosen?: Int64;
        held?: () => Promise<LocalMallCouponModel | undefined>;
      };
      result: LocalMallCouponModel | 'none';
    };
  }
}

export default mallPage(MallCouponSelectPage, MallCouponSelectController, 'tenantId');
