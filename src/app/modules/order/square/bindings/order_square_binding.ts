import { page } from '@/app/core/navigation/entry';
import type { OrderBuyModel } from '@/app/data/models/order/buy';
import { OrderSquareController } from '../controllers/order_square_controller';
import { OrderSquareView } from '../views/order_square_view';

declare global {
  interface PageTypes {
    '/order/square': { args: OrderBuyModel };
  }
}

export default page(OrderSquareView, (entry) => entry.put(OrderSquareController));
