import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { LocalMallGroupbuySkillDetailController } from '../controllers/local_mall_groupbuy_detail_controller';
import { LocalMallGroupbuySkillDetailView } from '../views/local_mall_groupbuy_skill_detail_view';

declare global {
  interface PageTypes {
    /** Also shows the group leader, unlike "/local-mall/groupbuy/detail". The lists in the mall open this page. */
    '/local-mall/groupbuy/skill/detail': { args?: { id?: Int64 | string; tenantId?: Int64 } };
  }
}

export default page(LocalMallGroupbuySkillDetailView, (entry) =>
  entry.put(LocalMallGroupbuySkillDetailController),
);
