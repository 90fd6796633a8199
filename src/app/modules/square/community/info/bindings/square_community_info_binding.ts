import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { SquareCommunityInfoView } from '../views/square_community_info_view';

declare global {
  interface PageTypes {
    /** The id of a notice. */
    '/square/community/info': { args: Int64 };
  }
}

export default page(SquareCommunityInfoView);
