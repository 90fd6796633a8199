import { page } from '@/app/core/navigation/entry';
import { MinePageController } from '@/app/modules/main_tab/controllers/mine_page_controller';
import { SettingsProfileController } from '../controllers/settings_profile_controller';
import { SettingsProfileView } from '../views/settings_profile_view';

export default page(SettingsProfileView, (entry) => {
  // Only made if the tabs, which have one, aren't open below this page.
  entry.lazyPut(MinePageController);
  entry.put(SettingsProfileController);
});
