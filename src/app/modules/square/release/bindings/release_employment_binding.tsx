import { page } from '@/app/core/navigation/entry';
import type { Json } from '@/app/core/utils/json_value';
import { ListingFormView } from '../views/listing_form_view';

declare global {
  interface PageTypes {
    /** With `item`, a listing as the server returned it, the form edits that listing. Otherwise it creates one. */
    '/release/employment': { args?: { item: Json }; result: true };
  }
}

export default page(() => <ListingFormView kind="job" />);
