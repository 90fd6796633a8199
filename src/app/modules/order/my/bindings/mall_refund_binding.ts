import { page } from '@/app/core/navigation/entry';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { MallRefundController } from '../controllers/mall_refund_controller';
import { MallRefundView } from '../views/mall_refund_view';

declare global {
  interface PageTypes {
    '/order/mall/refund': { args: { order: MyOrderModel } };
  }
}

export default page(MallRefundView, (entry) => entry.put(MallRefundController));
