import { page } from '@/app/core/navigation/entry';
import { CharityOrgDetailController } from '../controllers/charity_org_detail_controller';
import { CharityOrgDetailView } from '../views/charity_org_detail_view';

export default page(CharityOrgDetailView, (entry) => entry.put(CharityOrgDetailController));
