import { page } from '@/app/core/navigation/entry';
import { HelpManageController } from '../controllers/help_manage_controller';
import { HelpManageView } from '../views/help_manage_view';

declare global {
  interface PageTypes {
    /** Tab 1 has what the resident applied for; `list` is one of the `publishedLists` of the other. */
    '/help/manage': { args?: { tab?: number; list?: number }; result: undefined };
  }
}

export default page(HelpManageView, (entry) => entry.put(HelpManageController));
