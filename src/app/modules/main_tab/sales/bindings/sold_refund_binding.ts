import { page } from '@/app/core/navigation/entry';
import type { SoldOrderModel } from '@/app/data/models/order/sold_order';
import { SoldRefundController } from '../controllers/sold_refund_controller';
import { SoldRefundView } from '../views/sold_refund_view';

declare global {
  interface PageTypes {
    '/mine/sold-orders/refund-detail': { args: { order: SoldOrderModel }; result: true };
  }
}

export default page(SoldRefundView, (entry) => entry.put(SoldRefundController));
