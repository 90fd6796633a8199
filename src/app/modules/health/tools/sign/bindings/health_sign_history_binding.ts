import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthSignHistoryController } from '../controllers/health_sign_history_controller';
import { HealthSignHistoryView } from '../views/health_sign_history_view';

declare global {
  interface PageTypes {
    '/health/sign/history': { args?: { relationId?: Int64 | string }; result: undefined };
  }
}

export default page(HealthSignHistoryView, (entry) => {
  entry.put(HealthSignHistoryController);
});
