import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HelpApplicantProfileController } from '../controllers/help_applicant_profile_controller';
import { HelpApplicantProfileView } from '../views/help_applicant_profile_view';

declare global {
  interface PageTypes {
    /** The assistant may name the resident `userId`. */
    '/help/applicant/profile': {
      args: { memberId: Int64; memberName: string; heading: string } | { userId: Int64 };
    };
  }
}

export default page(HelpApplicantProfileView, (entry) => entry.put(HelpApplicantProfileController));
