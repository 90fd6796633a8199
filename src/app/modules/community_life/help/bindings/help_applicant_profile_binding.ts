import { page } from '@/app/core/navigation/entry';
import { HelpApplicantProfileController } from '../controllers/help_applicant_profile_controller';
import { HelpApplicantProfileView } from '../views/help_applicant_profile_view';

export default page(HelpApplicantProfileView, (entry) => entry.put(HelpApplicantProfileController));
