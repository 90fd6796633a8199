import type { Int64 } from '@/app/core/utils/json_value';
import { ShopReviewsController } from '../controllers/shop_reviews_controller';
import { ShopReviewsPage } from '../views/shop_reviews_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/shop-comments': { args: { tenantId: Int64 | string } };
  }
}

export default mallPage(ShopReviewsPage, ShopReviewsController, 'tenantId');
