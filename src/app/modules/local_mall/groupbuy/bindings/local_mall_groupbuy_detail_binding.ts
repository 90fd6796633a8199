import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { LocalMallGroupbuyDetailController } from '../controllers/local_mall_groupbuy_detail_controller';
import { LocalMallGroupbuyDetailView } from '../views/local_mall_groupbuy_detail_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/detail': { args?: { id?: Int64 | string } };
  }
}

export default page(LocalMallGroupbuyDetailView, (entry) => entry.put(LocalMallGroupbuyDetailController));
