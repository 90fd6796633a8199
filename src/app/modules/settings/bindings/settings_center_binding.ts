import { page } from '@/app/core/navigation/entry';
import { SettingsCenterController } from '../controllers/settings_center_controller';
import { SettingsCenterView } from '../views/settings_center_view';

export default page(SettingsCenterView, (entry) => entry.put(SettingsCenterController));
