import { page } from '@/app/core/navigation/entry';
import { OrganisationListView } from '../views/organisation_list_view';

export default page(OrganisationListView);
