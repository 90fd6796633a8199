import type { Int64 } from '@/app/core/utils/json_value';
import { ServiceListController } from '../controllers/service_list_controller';
import { ServiceListPage } from '../views/service_list_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** The services of a category or, with `secondCategoryId`, of one of its subcategories. */
    '/mall/service-list': {
      args?: { title?: string; firstCategoryId?: Int64; secondCategoryId?: Int64 };
    };
  }
}

export default mallPage(ServiceListPage, ServiceListController);
