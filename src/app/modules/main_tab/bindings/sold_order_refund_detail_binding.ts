import { page } from '@/app/core/navigation/entry';
import type { SecondhSoldOrderModel } from '@/app/data/models/order/secondh_sold_order';
import { SoldOrderRefundDetailController } from '../controllers/sold_order_refund_detail_controller';
import { SoldOrderRefundDetailView } from '../views/sold_order_refund_detail_view';

declare global {
  interface PageTypes {
    '/mine/sold-orders/refund-detail': { args: { order: SecondhSoldOrderModel }; result: true };
  }
}

export default page(SoldOrderRefundDetailView, (entry) => entry.put(SoldOrderRefundDetailController));
