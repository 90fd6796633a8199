import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { EmploymentOrderDetailController } from '../controllers/employment_order_detail_controller';
import { EmploymentOrderDetailView } from '../views/employment_order_detail_view';

declare global {
  interface PageTypes {
    /** Whoever placed the order sees it as its employer, the other side as its worker. */
    '/mine/sold-orders/employment-detail': { args: { orderId: Int64; viewMode?: 'employer' } };
  }
}

export default page(EmploymentOrderDetailView, (entry) => entry.put(EmploymentOrderDetailController));
