import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { EmploymentOrderDetailController } from '../controllers/employment_order_detail_controller';
import { EmploymentOrderDetailView } from '../views/employment_order_detail_view';

declare global {
  interface PageTypes {
    /** `viewMode` is `employer` for the resident who placed the order, and missing for the worker. */
    '/mine/sold-orders/employment-detail': { args: { orderId: Int64; viewMode?: 'employer' } };
  }
}

export default page(EmploymentOrderDetailView, (entry) => entry.put(EmploymentOrderDetailController));
