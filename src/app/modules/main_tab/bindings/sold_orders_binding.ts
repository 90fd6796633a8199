import { page } from '@/app/core/navigation/entry';
import { SoldOrdersController } from '../controllers/sold_orders_controller';
import { SoldOrdersView } from '../views/sold_orders_view';

declare global {
  interface PageTypes {
    '/mine/sold-orders': { args?: undefined };
  }
}

export default page(SoldOrdersView, (entry) => entry.put(SoldOrdersController));
