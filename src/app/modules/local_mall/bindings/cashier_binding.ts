import { CashierController, type Due } from '../controllers/cashier_controller';
import { CashierPage } from '../views/cashier_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/pay': { args: Due };
  }
}

export default mallPage(CashierPage, CashierController);
