import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { ListingDetailView } from '../views/listing_detail_view';
import { closeWithoutId } from './close_without_id';

declare global {
  interface PageTypes {
    '/square/secondh/detail': { args: Int64 | string };
  }
}

export default page(() => <ListingDetailView kind="secondHand" />, closeWithoutId);
