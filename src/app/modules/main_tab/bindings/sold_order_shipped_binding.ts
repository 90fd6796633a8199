import { page } from '@/app/core/navigation/entry';
import type { Shipment } from '../controllers/shipment';
import { SoldOrderShippedView } from '../views/sold_order_shipped_view';

declare global {
  interface PageTypes {
    /** `shipment` is the form that was begun in the shipping sheet. */
    '/mine/sold-orders/shipped': { args: { shipment: Shipment }; result: true };
  }
}

export default page(SoldOrderShippedView);
