import type { PaidOrder } from '../controllers/paid_order';
import { MallPaySuccessPage } from '../views/mall_pay_success_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/pay-success': { args: PaidOrder };
  }
}

export default mallPage(MallPaySuccessPage, undefined, 'orderNo');
