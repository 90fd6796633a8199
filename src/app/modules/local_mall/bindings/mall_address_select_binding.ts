import type { AddressModel } from '@/app/data/models/address_model';
import { MallAddressSelectPage } from '../views/mall_address_select_page';
import { mallPage } from './mall_page';

declare global {
  interface PageTypes {
    /** Resolves with the chosen address, which the mall's next order also uses. */
    '/mall/address-select': { args?: { selectMode?: boolean }; result: AddressModel };
  }
}

export default mallPage(MallAddressSelectPage);
