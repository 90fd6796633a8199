import { page } from '@/app/core/navigation/entry';
import { SettingsAppealController } from '../controllers/settings_appeal_controller';
import { SettingsAppealView } from '../views/settings_appeal_view';

export default page(SettingsAppealView, (entry) => entry.put(SettingsAppealController));
