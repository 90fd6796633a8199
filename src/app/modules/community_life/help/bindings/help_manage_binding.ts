import { page } from '@/app/core/navigation/entry';
import { HelpManageController } from '../controllers/help_manage_controller';
import { HelpManageView } from '../views/help_manage_view';

declare global {
  interface PageTypes {
    /** Tab 1 has what the resident applied for. */
    '/help/manage': { args?: { tab?: number }; result: undefined };
  }
}

export default page(HelpManageView, (entry) => entry.put(HelpManageController));
