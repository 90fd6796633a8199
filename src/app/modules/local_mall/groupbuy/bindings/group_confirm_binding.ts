import type { GroupDetail } from '@/app/data/models/group_buying/group_detail';
import { mallPage } from '../../bindings/mall_page';
import { GroupConfirmController } from '../controllers/group_confirm_controller';
import { GroupConfirmView } from '../views/group_confirm_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/confirm-order': { args: GroupDetail };
  }
}

export default mallPage(GroupConfirmView, GroupConfirmController, 'id');
