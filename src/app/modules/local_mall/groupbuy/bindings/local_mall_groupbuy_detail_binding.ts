import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { LocalMallGroupbuyDetailController } from '../controllers/local_mall_groupbuy_detail_controller';
import { LocalMallGroupbuySkillDetailView } from '../views/local_mall_groupbuy_skill_detail_view';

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

export default page(LocalMallGroupbuySkillDetailView, (entry) =>
  entry.put(LocalMallGroupbuyDetailController),
);
