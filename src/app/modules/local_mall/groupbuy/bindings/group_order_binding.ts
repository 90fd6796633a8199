import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { GroupOrderController } from '../controllers/group_order_controller';
import { GroupOrderView } from '../views/group_order_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/order/detail': { args?: { orderId: Int64 } };
  }
}

export default page(GroupOrderView, (entry) => entry.put(GroupOrderController));
