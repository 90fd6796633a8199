import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { MallCategoryController } from '../controllers/mall_category_controller';
import { MallCategoryPage } from '../views/mall_category_page';

declare global {
  interface PageTypes {
    /** `service` shows what is done at home; all else is the tab's categories, beginning with that one. */
    '/mall/category': { args?: { mode?: string; id?: Int64 } };
  }
}

export default page(MallCategoryPage, (entry) => {
  entry.lazyPut(LocalMallLogic);
  if (entry.arg('mode') !== 'service') entry.put(MallCategoryController);
});
