import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { GroupCategoryController } from '../controllers/group_category_controller';
import { GroupCategoryView } from '../views/group_category_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/category': {
      /** Without a category, all of them. */
      args?: { mode?: 'all'; className?: string; firstTypeId?: Int64; secondTypeId?: Int64 };
    };
  }
}

export default page(GroupCategoryView, (entry) => entry.put(GroupCategoryController));
