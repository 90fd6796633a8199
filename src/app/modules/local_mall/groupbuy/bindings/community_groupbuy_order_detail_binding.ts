import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { CommunityGroupbuyOrderDetailController } from '../controllers/community_groupbuy_order_detail_controller';
import { CommunityGroupbuyOrderDetailView } from '../views/community_groupbuy_order_detail_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/order/detail': { args?: { orderId: Int64 } };
  }
}

export default page(CommunityGroupbuyOrderDetailView, (entry) =>
  entry.put(CommunityGroupbuyOrderDetailController),
);
