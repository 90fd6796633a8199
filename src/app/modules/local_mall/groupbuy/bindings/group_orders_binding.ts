import { page } from '@/app/core/navigation/entry';
import { GroupOrdersController } from '../controllers/group_orders_controller';
import { GroupOrdersView } from '../views/group_orders_view';

declare global {
  interface PageTypes {
    /** Begins with the orders in that state. */
    '/local-mall/groupbuy/order': { args?: { type?: number } };
  }
}

export default page(GroupOrdersView, (entry) => entry.put(GroupOrdersController));
