import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { HealthAssessModel } from '@/app/data/models/health/health_assess';
import { HealthAssessController } from '../controllers/health_assess_controller';
import { HealthAssessView } from '../views/health_assess_view';

declare global {
  interface PageTypes {
    /** Shows the assessment with this id (`assess`, if given), else the latest of the member or the resident. */
    '/health/assess': {
      args?: {
        relationId?: Int64 | string;
        assessId?: Int64 | string;
        id?: Int64 | string;
        assess?: HealthAssessModel;
        showHistory?: boolean;
      };
      result: undefined;
    };
  }
}

export default page(HealthAssessView, (entry) => {
  entry.put(HealthAssessController);
});
