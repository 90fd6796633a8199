import { page } from '@/app/core/navigation/entry';
import type { MyOrderBusinessType } from '@/app/data/models/order/my_order';
import { MyOrderController } from '../controllers/my_order_controller';
import { MyOrderView } from '../views/my_order_view';

declare global {
  interface PageTypes {
    /** `orderType` is the place of the word to begin with: 0 all, 1 to be paid and so on. */
    '/order/my': { args?: { business?: MyOrderBusinessType; orderType?: number | string } };
  }
}

export default page(MyOrderView, (entry) => entry.put(MyOrderController));
