import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { SquareVideoInfoController } from '../controllers/square_video_info_controller';
import { SquareVideoInfoView } from '../views/square_video_info_view';

declare global {
  interface PageTypes {
    /** The film, or only its id. */
    '/square/video/info': { args: ImgtItemModel | Int64 | string | { id: Int64 | string } };
  }
}

export default page(SquareVideoInfoView, (entry) => entry.put(SquareVideoInfoController));
