import { page } from '@/app/core/navigation/entry';
import type { MyOrderModel } from '@/app/data/models/order/my_order';
import { OrderCommentController } from '../controllers/order_comment_controller';
import { OrderCommentView } from '../views/order_comment_view';

declare global {
  interface PageTypes {
    '/order/comment': { args: { order: MyOrderModel }; result: true };
  }
}

export default page(OrderCommentView, (entry) => entry.put(OrderCommentController));
