import { page } from '@/app/core/navigation/entry';
import type { Shipment } from '../controllers/shipment';
import { SoldOrderShippedView } from '../views/sold_order_shipped_view';

declare global {
  interface PageTypes {
    /** Goes on with what was begun in the sheet. */
    '/mine/sold-orders/shipped': { args: { shipment: Shipment }; result: true };
  }
}

export default page(SoldOrderShippedView);
