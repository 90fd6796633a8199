import { page } from '@/app/core/navigation/entry';
import { AroundHelpApplicantsView } from '../views/around_help_applicants_view';

export default page(AroundHelpApplicantsView);
