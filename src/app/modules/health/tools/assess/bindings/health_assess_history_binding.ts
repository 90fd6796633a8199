import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthAssessHistoryController } from '../controllers/health_assess_history_controller';
import { HealthAssessHistoryView } from '../views/health_assess_history_view';

declare global {
  interface PageTypes {
    '/health/assess/history': { args?: { relationId?: Int64 | string }; result: undefined };
  }
}

export default page(HealthAssessHistoryView, (entry) => {
  entry.put(HealthAssessHistoryController);
});
