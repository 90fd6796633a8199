import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { GroupProductController } from '../controllers/group_product_controller';
import { GroupProductView } from '../views/group_product_view';

interface Product {
  args?: { id?: Int64 | string; tenantId?: Int64 };
}

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/detail': Product;
    /** The same page, by the name that lists and the mall know. */
    '/local-mall/groupbuy/skill/detail': Product;
  }
}

export default page(GroupProductView, (entry) => entry.put(GroupProductController));
