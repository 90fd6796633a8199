import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { EmploymentReceivedOrderModel } from '@/app/data/models/employment/received_order';
import { EmploymentOrderDetailController } from '../controllers/employment_order_detail_controller';
import { EmploymentOrderDetailView } from '../views/employment_order_detail_view';

declare global {
  interface PageTypes {
    /**
     * `viewMode` is `employer` for the resident who placed the order, and missing for the worker. `gig` is the list's
     * record, shown until the details have loaded, which may lack some of its fields.
     */
    '/mine/sold-orders/employment-detail': {
      args: { orderId: Int64; viewMode?: 'employer'; gig?: EmploymentReceivedOrderModel };
    };
  }
}

export default page(EmploymentOrderDetailView, (entry) => entry.put(EmploymentOrderDetailController));
