import { page } from '@/app/core/navigation/entry';
import { CharityOrgListView } from '../views/charity_org_list_view';

export default page(CharityOrgListView);
