import { page } from '@/app/core/navigation/entry';
import { ReleaseHomeView } from '../views/release_home_view';

declare global {
  interface PageTypes {
    '/release/home': { args?: undefined };
  }
}

export default page(ReleaseHomeView);
