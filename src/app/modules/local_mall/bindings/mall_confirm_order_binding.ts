import { type Booking, MallConfirmOrderController } from '../controllers/mall_confirm_order_controller';
import { MallConfirmOrderPage } from '../views/mall_confirm_order_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/confirm-order': { args: Booking };
  }
}

export default mallPage(MallConfirmOrderPage, MallConfirmOrderController, 'detail');
