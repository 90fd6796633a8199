import { page } from '@/app/core/navigation/entry';
import { CommunityGroupbuyOrderPageController } from '../controllers/community_groupbuy_order_controller';
import { CommunityGroupbuyOrderView } from '../views/community_groupbuy_order_view';

declare global {
  interface PageTypes {
    /** Begins with the tab of the order state `type`, or with the tab at `index`. */
    '/local-mall/groupbuy/order': { args?: { type?: number; index?: number } };
  }
}

export default page(CommunityGroupbuyOrderView, (entry) => entry.put(CommunityGroupbuyOrderPageController));
