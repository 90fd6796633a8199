import { page } from '@/app/core/navigation/entry';
import { ListingHomeView } from '../views/listing_home_view';

declare global {
  interface PageTypes {
    '/employment/home': { args?: undefined };
  }
}

export default page(() => <ListingHomeView kind="job" />);
