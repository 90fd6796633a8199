import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { UserFollowController } from '../controllers/user_follow_controller';
import { UserFollowView } from '../views/user_follow_view';

declare global {
  interface PageTypes {
    /** The id of the resident whose page it is. */
    '/user/follow': { args?: Int64 };
  }
}

export default page(UserFollowView, (entry) => entry.put(UserFollowController));
