import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { AroundHelpModel } from '@/app/data/models/around_help';
import { AroundHelpDetailController } from '../controllers/around_help_detail_controller';
import { AroundHelpDetailView } from '../views/around_help_detail_view';

declare global {
  interface PageTypes {
    /** `item` is the list's record, shown until the details have loaded. 小屿 may pass `circumId` as a string. */
    '/periphery/circum/detal': {
      args?: { circumId?: Int64 | string; item?: AroundHelpModel; manageRole?: string } & Record<
        string,
        unknown
      >;
      result: unknown;
    };
  }
}

export default page(AroundHelpDetailView, (entry) => entry.put(AroundHelpDetailController));
