import { page } from '@/app/core/navigation/entry';
import { HelpManageController } from '../controllers/help_manage_controller';
import { HelpManageView } from '../views/help_manage_view';

declare global {
  interface PageTypes {
    /** Tab 0 has the resident's own requests, tab 1 their applications. `list`, of `publishedLists`, filters tab 0. */
    '/help/manage': { args?: { tab?: number; list?: number }; result: undefined };
  }
}

export default page(HelpManageView, (entry) => entry.put(HelpManageController));
