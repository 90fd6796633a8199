import { page } from '@/app/core/navigation/entry';
import type { Json } from '@/app/core/utils/json_value';
import { ListingFormView } from '../views/listing_form_view';

declare global {
  interface PageTypes {
    /** With an item, as the server has it, the form changes that one. */
    '/release/house': { args?: { item: Json }; result: true };
  }
}

export default page(() => <ListingFormView kind="house" />);
