import { page } from '@/app/core/navigation/entry';
import type { AddressModel } from '@/app/data/models/address_model';
import { AddressInfoController } from '../controllers/address_info_controller';
import { AddressInfoView } from '../views/address_info_view';

declare global {
  interface PageTypes {
    /** The address to change; without one, a new address. Answers `true` once something was saved. */
    '/address/info': { args?: AddressModel; result: true };
  }
}

export default page(AddressInfoView, (entry) => entry.put(AddressInfoController));
