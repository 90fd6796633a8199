import { page } from '@/app/core/navigation/entry';
import { CommunityGroupbuyOrderPageController } from '../controllers/community_groupbuy_order_controller';
import { CommunityGroupbuyOrderView } from '../views/community_groupbuy_order_view';

declare global {
  interface PageTypes {
    /** `type` is the order state whose tab is selected first; or `index`, that of the tab itself. */
    '/local-mall/groupbuy/order': { args?: { type?: number; index?: number } };
  }
}

export default page(CommunityGroupbuyOrderView, (entry) => entry.put(CommunityGroupbuyOrderPageController));
