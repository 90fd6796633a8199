import type { GroupbuyDetailModel } from '@/app/data/models/groupbuy/groupbuy_detail';
import { mallPage } from '../../bindings/mall_page';
import { CommunityGroupbuyConfirmOrderController } from '../controllers/community_groupbuy_confirm_order_controller';
import { CommunityGroupbuyConfirmOrderView } from '../views/community_groupbuy_confirm_order_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/confirm-order': { args: GroupbuyDetailModel };
  }
}

export default mallPage(CommunityGroupbuyConfirmOrderView, CommunityGroupbuyConfirmOrderController, 'id');
