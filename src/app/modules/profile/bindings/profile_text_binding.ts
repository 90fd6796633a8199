import { page } from '@/app/core/navigation/entry';
import { MinePageController } from '@/app/modules/main_tab/controllers/mine_page_controller';
import { ProfileTextController } from '../controllers/profile_text_controller';
import { SettingsProfileController } from '../controllers/settings_profile_controller';
import { ProfileTextView } from '../views/profile_text_view';

export default page(ProfileTextView, (entry) => {
  entry.lazyPut(MinePageController);
  entry.lazyPut(SettingsProfileController);
  entry.put(ProfileTextController);
});
