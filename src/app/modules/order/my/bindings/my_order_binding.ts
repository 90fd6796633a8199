import { page } from '@/app/core/navigation/entry';
import type { MyOrderBusinessType } from '@/app/data/models/order/my_order';
import { MyOrderController } from '../controllers/my_order_controller';
import { MyOrderView } from '../views/my_order_view';

declare global {
  interface PageTypes {
    /** `orderType` is the index of the tab to begin with: 0 for 全部, 1 for 待付款 and so on. */
    '/order/my': { args?: { business?: MyOrderBusinessType; orderType?: number | string } };
  }
}

export default page(MyOrderView, (entry) => entry.put(MyOrderController));
