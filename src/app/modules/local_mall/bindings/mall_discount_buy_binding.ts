import type { ShopAtCounter } from '@/app/data/models/mall_shop_models';
import { MallDiscountBuyController } from '../controllers/mall_discount_buy_controller';
import { MallDiscountBuyPage } from '../views/mall_discount_buy_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/discount-buy': { args: { shop: ShopAtCounter } };
  }
}

export default mallPage(MallDiscountBuyPage, MallDiscountBuyController, 'shop');
