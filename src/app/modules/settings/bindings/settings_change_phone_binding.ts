import { page } from '@/app/core/navigation/entry';
import { SettingsChangePhoneVerifyController } from '../controllers/settings_change_phone_verify_controller';
import { SettingsChangePhoneVerifyView, SettingsChangePhoneView } from '../views/settings_change_phone_view';

export default page(SettingsChangePhoneView);
export const verify = page(SettingsChangePhoneVerifyView, (entry) =>
  entry.put(SettingsChangePhoneVerifyController),
);
