import { page } from '@/app/core/navigation/entry';
import { MyOrderController } from '../controllers/my_order_controller';
import { MyOrderView } from '../views/my_order_view';

declare global {
  interface PageTypes {
    /** The place of the word to begin with, among those of the shops: 0 all, 1 to be paid and so on. */
    '/order/my': { args?: { orderType?: number | string } };
  }
}

export default page(MyOrderView, (entry) => entry.put(MyOrderController));
