import { StoreGroupBuyView } from '../views/store_group_buy_view';
import { mallPage } from './mall_page';

export default mallPage(StoreGroupBuyView);
