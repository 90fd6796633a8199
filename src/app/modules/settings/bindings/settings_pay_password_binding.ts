import { page } from '@/app/core/navigation/entry';
import { SettingsPayPasswordController } from '../controllers/settings_pay_password_controller';
import { SettingsPayPasswordView } from '../views/settings_pay_password_view';

declare global {
  interface PageTypes {
    '/settings/pay-password': { result: true };
    '/settings/pay-password/modify': { result: true };
    '/settings/pay-password/forget': { result: true };
  }
}

export default page(SettingsPayPasswordView, (entry) => entry.put(SettingsPayPasswordController));
