import { page } from '@/app/core/navigation/entry';
import { CommunityActivityDetailController } from '../controllers/community_activity_detail_controller';
import { CommunityActivityDetailView } from '../views/community_activity_detail_view';

declare global {
  interface PageTypes {
    /** An id, alone or in a map under "id" or "orgActivityId". */
    '/community/activity/detail': { args?: unknown; result: undefined };
  }
}

export default page(CommunityActivityDetailView, (entry) => entry.put(CommunityActivityDetailController));
