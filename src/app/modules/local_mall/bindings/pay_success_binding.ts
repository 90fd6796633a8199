import type { PaidOrder } from '../controllers/paid_order';
import { PaySuccessPage } from '../views/pay_success_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/pay-success': { args: PaidOrder };
  }
}

export default mallPage(PaySuccessPage, undefined, 'orderNo');
