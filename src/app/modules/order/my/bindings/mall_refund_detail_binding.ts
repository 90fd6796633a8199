import { page } from '@/app/core/navigation/entry';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { MallRefundDetailView } from '../views/mall_refund_detail_view';

declare global {
  interface PageTypes {
    '/order/mall/refund/detail': { args: { order: MyOrderModel; reason: string } };
  }
}

export default page(MallRefundDetailView);
