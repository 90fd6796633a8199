import { page } from '@/app/core/navigation/entry';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { MyOrderDetailController } from '../controllers/my_order_detail_controller';
import { MyOrderDetailView } from '../views/my_order_detail_view';

declare global {
  interface PageTypes {
    '/order/my/detail': { args: { order: MyOrderModel } };
  }
}

export default page(MyOrderDetailView, (entry) => entry.put(MyOrderDetailController));
