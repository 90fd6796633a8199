import { page } from '@/app/core/navigation/entry';
import type { Comments } from '@/app/core/widgets/square/comments';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { SquareImgtImgdController } from '../controllers/square_imgt_imgd_controller';
import { SquareImgtImgdView } from '../views/square_imgt_imgd_view';

declare global {
  interface PageTypes {
    /** A post's pictures, from `initialPage` on. The opener shares its `comments`, so new ones appear there, too. */
    '/square/imgt/imgd': { args: { detail: ImgtItemModel; initialPage: number; comments: Comments } };
  }
}

export default page(SquareImgtImgdView, (entry) => {
  // The assistant can open this page without a post.
  if (entry.arg('detail')) entry.put(SquareImgtImgdController);
  else entry.close();
});
