import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { AroundHelpApplicantsView } from '../views/around_help_applicants_view';

declare global {
  interface PageTypes {
    '/periphery/circum/applicants': { args: { circumId: Int64 } };
  }
}

export default page(AroundHelpApplicantsView);
