import { page } from '@/app/core/navigation/entry';
import { CashierController, type CashierPayment } from '../controllers/cashier_controller';
import { LocalMallLogic } from '../controllers/local_mall_logic';
import { MallProductPayController, type ProductToBuy } from '../controllers/mall_product_pay_controller';
import { MallPayPage } from '../views/mall_pay_page';
import { requireArguments } from './mall_page';

declare global {
  interface PageTypes {
    /** Pays an order of another page (`CashierPayment`), or shows the form to buy a shop's product (`ProductToBuy`). */
    '/mall/pay': { args: CashierPayment | ProductToBuy };
  }
}

export default page(requireArguments(MallPayPage, 'detail', 'pay'), (entry) => {
  entry.lazyPut(LocalMallLogic);
  if (entry.arg('detail')) entry.put(MallProductPayController);
  else if (entry.arg('pay')) entry.put(CashierController);
});
