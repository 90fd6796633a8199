import { page } from '@/app/core/navigation/entry';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { HomeServiceRefundController } from '../controllers/home_service_refund_controller';
import { HomeServiceRefundView } from '../views/home_service_refund_view';

declare global {
  interface PageTypes {
    '/order/home-service/refund': { args: { order: MyOrderModel }; result: true };
  }
}

export default page(HomeServiceRefundView, (entry) => entry.put(HomeServiceRefundController));
