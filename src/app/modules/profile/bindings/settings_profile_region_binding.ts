import { page } from '@/app/core/navigation/entry';
import { SettingsProfileRegionView } from '../views/settings_profile_region_view';

declare global {
  interface PageTypes {
    /** Answers with the name of the region. */
    '/settings/edit-profile/region': { result: string };
  }
}

export default page(SettingsProfileRegionView);
