import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HealthTaskController } from '../controllers/health_task_controller';
import { HealthTaskView } from '../views/health_task_view';

declare global {
  interface PageTypes {
    /** The tasks of a member of the family; without one, the resident's own. */
    '/health/task': { args?: { relationId?: Int64 | string }; result: true };
  }
}

export default page(HealthTaskView, (entry) => {
  entry.put(HealthTaskController);
});
