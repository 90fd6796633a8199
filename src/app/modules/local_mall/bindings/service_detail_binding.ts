import type { MallProduct } from '@/app/data/models/mall_product';
import { ServiceDetailController } from '../controllers/service_detail_controller';
import { ServiceDetailPage } from '../views/service_detail_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** `actionType` and `actionId` take precedence over those of `product`. */
    '/mall/service-detail': { args: { product: MallProduct; actionType?: string; actionId?: string } };
  }
}

export default mallPage(ServiceDetailPage, ServiceDetailController, 'product');
