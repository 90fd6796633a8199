import { page } from '@/app/core/navigation/entry';
import { SettingsProfileRegionView } from '../views/settings_profile_region_view';

declare global {
  interface PageTypes {
    /** Resolves to the name of the chosen region. */
    '/settings/edit-profile/region': { result: string };
  }
}

export default page(SettingsProfileRegionView);
