import type { Int64 } from '@/app/core/utils/json_value';
import { MallShopDetailController } from '../controllers/mall_shop_detail_controller';
import { MallShopDetailPage } from '../views/mall_shop_detail_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/shop-detail': { args: { tenantId: Int64 | string } };
  }
}

export default mallPage(MallShopDetailPage, MallShopDetailController, 'tenantId');
