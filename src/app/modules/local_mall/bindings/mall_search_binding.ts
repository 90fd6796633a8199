import { MallSearchController } from '../controllers/mall_search_controller';
import { MallSearchPage } from '../views/mall_search_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** `mallType`: 2 for shops only, 3 for services at home; without it, everything. */
    '/mall/search': { args?: { keyword?: string; mallType?: string } };
  }
}

export default mallPage(MallSearchPage, MallSearchController);
