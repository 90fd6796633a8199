import type { Int64 } from '@/app/core/utils/json_value';
import { StoreDetailController } from '../controllers/store_detail_controller';
import { StoreDetailPage } from '../views/store_detail_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/store-detail': { args: { tenantId: Int64 | string; tab?: number } };
  }
}

export default mallPage(StoreDetailPage, StoreDetailController, 'tenantId');
