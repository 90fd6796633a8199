import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { CharityOrgDetailController } from '../controllers/charity_org_detail_controller';
import { CharityOrgDetailView } from '../views/charity_org_detail_view';

declare global {
  interface PageTypes {
    '/charity/org/detail': { args: { id: Int64 } | { orgId: Int64 } };
  }
}

export default page(CharityOrgDetailView, (entry) => entry.put(CharityOrgDetailController));
