import { page } from '@/app/core/navigation/entry';
import { OrganisationPage } from '../controllers/organisation_page';
import { OrganisationView } from '../views/organisation_view';

export default page(OrganisationView, (entry) => entry.put(OrganisationPage));
