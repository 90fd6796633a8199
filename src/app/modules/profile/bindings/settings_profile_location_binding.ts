import { page } from '@/app/core/navigation/entry';
import { SettingsProfileLocationController } from '../controllers/settings_profile_location_controller';
import { SettingsProfileLocationView } from '../views/settings_profile_location_view';

export default page(SettingsProfileLocationView, (entry) => entry.put(SettingsProfileLocationController));
