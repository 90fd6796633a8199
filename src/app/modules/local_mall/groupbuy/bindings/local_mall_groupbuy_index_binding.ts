import { page } from '@/app/core/navigation/entry';
import { LocalMallLogic } from '../../controllers/local_mall_logic';
import { CommunityGroupbuyOrderController } from '../controllers/community_groupbuy_order_controller';
import { CommunityGroupbuyShellController } from '../controllers/community_groupbuy_shell_controller';
import { LocalMallGroupbuyIndexController } from '../controllers/local_mall_groupbuy_index_controller';
import { CommunityGroupbuyShellView } from '../views/community_groupbuy_shell_view';

declare global {
  interface PageTypes {
    /** `tab`: 0 home, 1 recent groups, 2 messages, 3 orders. */
    '/local-mall/groupbuy/index': { args?: { tab?: number } };
  }
}

export default page(CommunityGroupbuyShellView, (entry) => {
  entry.put(LocalMallLogic);
  entry.put(CommunityGroupbuyShellController);
  entry.put(LocalMallGroupbuyIndexController);
  entry.lazyPut(CommunityGroupbuyOrderController);
});
