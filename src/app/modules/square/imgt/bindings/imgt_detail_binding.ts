import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { ImgtDetailController } from '../controllers/imgt_detail_controller';
import { ImgtDetailView } from '../views/imgt_detail_view';

declare global {
  interface PageTypes {
    /** The post's id; with the post itself, the page shows it at once. */
    '/imgt/detail': { args: Int64 | string | { id?: Int64 | string; item?: ImgtItemModel } };
  }
}

export default page(ImgtDetailView, (entry) => entry.put(ImgtDetailController));
