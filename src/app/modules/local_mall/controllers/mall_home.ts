import { Loaded } from '@/app/core/utils/loaded';
import {
  getLocalMallBanners,
  getLocalMallChannels,
  getLocalMallProducts,
} from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';

/** Each part is fetched by itself: one that fails leaves the others alone. */
export class MallHome {
  readonly banners = new Loaded(getLocalMallBanners);
  readonly channels = new Loaded(getLocalMallChannels);
  readonly products = new Loaded(async () => {
    // Trying again also brings what failed with them.
    this.banners.open();
    this.channels.open();
    const place = AppLocationService.to.currentLocation;
    return (await getLocalMallProducts({ page: 1, place })).rows;
  });

  /** Shows what is near the last known place at once, and what is near the phone when that has moved since. */
  async ensureLocalMallHomeData() {
    const { currentLocation: before, hasFreshLocation: wasFound } = AppLocationService.to;
    this.products.open();
    const { latitude, longitude } = await AppLocationService.to.ensureCurrentLocation();
    const hasMoved = latitude !== before.latitude || longitude !== before.longitude;
    if (wasFound && hasMoved) this.products.refresh();
  }

  refreshLocalMallData = () =>
    Promise.all([this.banners.refresh(), this.channels.refresh(), this.products.refresh()]);
}
