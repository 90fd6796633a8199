import type { Int64 } from '@/app/core/utils/json_value';
import { MallShopCommentListController } from '../controllers/mall_shop_comment_list_controller';
import { MallShopCommentListPage } from '../views/mall_shop_comment_list_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/shop-comments': { args: { tenantId: Int64 | string } };
  }
}

export default mallPage(MallShopCommentListPage, MallShopCommentListController, 'tenantId');
