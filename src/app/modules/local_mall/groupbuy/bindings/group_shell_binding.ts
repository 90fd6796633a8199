import { page } from '@/app/core/navigation/entry';
import { LocalMallLogic } from '../../controllers/local_mall_logic';
import { GroupIndexController } from '../controllers/group_index_controller';
import { GroupOrdersController } from '../controllers/group_orders_controller';
import { GroupShellController } from '../controllers/group_shell_controller';
import { GroupShellView } from '../views/group_shell_view';

declare global {
  interface PageTypes {
    /** 0 what there is, 1 recent groups, 2 messages, 3 orders. */
    '/local-mall/groupbuy/index': { args?: { tab?: number } };
  }
}

export default page(GroupShellView, (entry) => {
  entry.put(LocalMallLogic);
  entry.put(GroupShellController);
  entry.put(GroupIndexController);
  entry.lazyPut(GroupOrdersController);
});
