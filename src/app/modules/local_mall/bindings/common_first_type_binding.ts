import { CommonFirstTypePage } from '../views/common_first_type_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/common-first-type': { args?: { title?: string; mallType?: string } };
  }
}

export default mallPage(CommonFirstTypePage);
