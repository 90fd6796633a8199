import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthWesternCheckController } from '../controllers/health_western_check_controller';
import { HealthWesternCheckView } from '../views/health_western_check_view';

declare global {
  interface PageTypes {
    '/health/western-check': { args?: { relationId?: Int64 | string }; result: undefined };
  }
}

export default page(HealthWesternCheckView, (entry) => {
  entry.put(HealthWesternCheckController);
});
