import { page } from '@/app/core/navigation/entry';
import { ApplicantsView } from '../views/applicants_view';

export default page(ApplicantsView);
