import { useEntry } from '@/app/core/navigation/use_controller';
import { CashierPage } from './cashier_page';
import { MallProductPayPage } from './mall_product_pay_page';

export const MallPayPage = () => (useEntry().arg('detail') ? <MallProductPayPage /> : <CashierPage />);
