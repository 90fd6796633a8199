import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { MallCategoryController } from '../controllers/mall_category_controller';
import { MallCategoryPage } from '../views/mall_category_page';

declare global {
  interface PageTypes {
    /** `mode` "service" shows the categories of home services; any other, those of the mall's tab, from `id` on. */
    '/mall/category': { args?: { mode?: string; id?: Int64 } };
  }
}

export default page(MallCategoryPage, (entry) => {
  entry.lazyPut(LocalMallLogic);
  if (entry.arg('mode') !== 'service') entry.put(MallCategoryController);
});
