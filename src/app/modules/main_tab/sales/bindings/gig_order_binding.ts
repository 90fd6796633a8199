import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { GigOrderController } from '../controllers/gig_order_controller';
import { GigOrderView } from '../views/gig_order_view';

declare global {
  interface PageTypes {
    /** Whoever placed the order sees it as its employer, the other side as its worker. */
    '/mine/sold-orders/employment-detail': { args: { orderId: Int64; viewMode?: 'employer' } };
  }
}

export default page(GigOrderView, (entry) => entry.put(GigOrderController));
