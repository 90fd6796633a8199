import type { Int64 } from '@/app/core/utils/json_value';
import type { LocalMallCouponModel } from '@/app/data/models/local_mall_coupon_model';
import { MallCouponSelectController } from '../controllers/mall_coupon_select_controller';
import { MallCouponSelectPage } from '../views/mall_coupon_select_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** The resident's coupons for a shop. */
    '/mall/coupon-select': {
      args: { tenantId: Int64; coupons: () => Promise<LocalMallCouponModel[]>; chosen?: Int64 };
      result: LocalMallCouponModel | 'none';
    };
  }
}

export default mallPage(MallCouponSelectPage, MallCouponSelectController, 'coupons');
