import { page } from '@/app/core/navigation/entry';
import { DiscoveryController } from '../../discovery/controllers/discovery_controller';
import { CityController } from '../controllers/city_controller';
import { FollowController } from '../controllers/follow_controller';
import { SquareHomeController } from '../controllers/square_home_controller';
import { SquareHomeView } from '../views/square_home_view';

declare global {
  interface PageTypes {
    /** The channel to begin with: 0 videos, 1 discovery, 2 image-text posts. */
    '/square/home': { args?: { currentIndex?: number | string } };
  }
}

export default page(SquareHomeView, (entry) => {
  const home = entry.put(SquareHomeController);
  if (entry.name === '/square/home') home.applyInitialIndex(entry.arg('currentIndex'));
  entry.put(FollowController);
  entry.lazyPut(DiscoveryController);
  entry.lazyPut(CityController);
});
