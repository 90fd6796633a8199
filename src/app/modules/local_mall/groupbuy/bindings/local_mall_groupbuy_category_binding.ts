import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { LocalMallGroupbuyCategoryController } from '../controllers/local_mall_groupbuy_category_controller';
import { LocalMallGroupbuyCategoryView } from '../views/local_mall_groupbuy_category_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/category': {
      /** Without an id, shows all categories. The assistant may name the category `classId`. */
      args?: {
        mode?: 'all';
        className?: string;
        firstTypeId?: Int64;
        secondTypeId?: Int64;
        classId?: Int64;
      };
    };
  }
}

export default page(LocalMallGroupbuyCategoryView, (entry) => entry.put(LocalMallGroupbuyCategoryController));
