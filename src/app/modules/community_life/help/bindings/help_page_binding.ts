import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { Help } from '@/app/data/models/mutual_help';
import { HelpPage } from '../controllers/help_page';
import { HelpPageView } from '../views/help_page_view';

declare global {
  interface PageTypes {
    /** With the list's record it shows at once what that tells. The assistant sends the id as it comes. */
    '/periphery/circum/detal': {
      args?: { circumId?: Int64 | string; item?: Help; manageRole?: string } & Record<string, unknown>;
      result: unknown;
    };
  }
}

export default page(HelpPageView, (entry) => entry.put(HelpPage));
