import type { Int64 } from '@/app/core/utils/json_value';
import type { MallProduct } from '@/app/data/models/mall_product';
import { MallGroupDetailController } from '../controllers/mall_group_detail_controller';
import { MallGroupDetailPage } from '../views/mall_group_detail_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** Links only have the product's id, in the arguments or as "?productId=". */
    '/mall/group-detail': {
      args?: { product?: MallProduct; productId?: Int64 | string; id?: Int64 | string };
    };
  }
}

export default mallPage(MallGroupDetailPage, MallGroupDetailController);
