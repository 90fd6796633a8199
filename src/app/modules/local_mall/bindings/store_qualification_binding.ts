import { StoreQualificationPage } from '../views/store_qualification_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    '/mall/store-qualification': { args?: { images: string[] } };
  }
}

export default mallPage(StoreQualificationPage);
