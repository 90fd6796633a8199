import { page } from '@/app/core/navigation/entry';
import { MinePageController } from '@/app/modules/main_tab/controllers/mine_page_controller';
import { SettingsProfileController } from '../controllers/settings_profile_controller';
import { SettingsProfileView } from '../views/settings_profile_view';

export default page(SettingsProfileView, (entry) => {
  // The tabs underneath have it, as a rule.
  entry.lazyPut(MinePageController);
  entry.put(SettingsProfileController);
});
