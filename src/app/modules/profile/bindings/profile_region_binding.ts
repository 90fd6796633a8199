import { page } from '@/app/core/navigation/entry';
import { ProfileRegionView } from '../views/profile_region_view';

declare global {
  interface PageTypes {
    /** Answers with the name of the region. */
    '/settings/edit-profile/region': { result: string };
  }
}

export default page(ProfileRegionView);
