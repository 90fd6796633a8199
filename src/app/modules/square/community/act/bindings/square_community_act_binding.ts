import { page } from '@/app/core/navigation/entry';
import { SquareCommunityActController } from '../controllers/square_community_act_controller';
import { SquareCommunityActView } from '../views/square_community_act_view';

declare global {
  interface PageTypes {
    /** The id of an activity, or a record that has it. */
    '/square/community/act': { args?: unknown };
  }
}

export default page(SquareCommunityActView, (entry) => entry.put(SquareCommunityActController));
