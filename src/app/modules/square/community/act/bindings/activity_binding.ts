import { page } from '@/app/core/navigation/entry';
import { ActivityController } from '../controllers/activity_controller';
import { ActivityView } from '../views/activity_view';

declare global {
  interface PageTypes {
    /** The id of an activity, or a record that has it. Answers true after a sign-up. */
    '/square/community/act': { args?: unknown; result: true };
  }
}

export default page(ActivityView, (entry) => entry.put(ActivityController));
