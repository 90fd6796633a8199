import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { IndividualReportsLogic } from '../controllers/individual_reports_logic';
import { IndividualReportsView } from '../views/individual_reports_view';

declare global {
  interface PageTypes {
    /** The 五运六气 reports for a birthday. */
    '/health/reports': {
      args?: {
        title?: string;
        /** As the archive has it. */
        birthday?: string;
        /** "1991-05-21" */
        birthdayDate?: string;
        birthdayDetails?: string;
        score?: unknown;
        relationId?: Int64;
      };
      result: undefined;
    };
  }
}

export default page(IndividualReportsView, (entry) => {
  entry.put(IndividualReportsLogic);
});
