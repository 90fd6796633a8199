import { page } from '@/app/core/navigation/entry';
import { GroupOrdersController } from '../controllers/group_orders_controller';
import { GroupOrdersView } from '../views/group_orders_view';

export default page(GroupOrdersView, (entry) => entry.put(GroupOrdersController));
