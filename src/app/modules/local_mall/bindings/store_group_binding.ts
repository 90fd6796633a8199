import { StoreGroupPage } from '../views/store_group_page';
import { mallPage } from './mall_page';

export default mallPage(StoreGroupPage);
