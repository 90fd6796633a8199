import { page } from '@/app/core/navigation/entry';
import { SettingsSecurityController } from '../controllers/settings_security_controller';
import { SettingsSecurityView } from '../views/settings_security_view';

export default page(SettingsSecurityView, (entry) => entry.put(SettingsSecurityController));
