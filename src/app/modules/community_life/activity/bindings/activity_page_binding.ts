import { page } from '@/app/core/navigation/entry';
import { ActivityPage } from '../controllers/activity_page';
import { ActivityPageView } from '../views/activity_page_view';

declare global {
  interface PageTypes {
    /** An id, alone or in a map under "id" or "orgActivityId". */
    '/community/activity/detail': { args?: unknown; result: undefined };
  }
}

export default page(ActivityPageView, (entry) => entry.put(ActivityPage));
