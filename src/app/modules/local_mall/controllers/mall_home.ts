import { Loaded } from '@/app/core/utils/loaded';
import {
  getLocalMallBanners,
  getLocalMallChannels,
  getLocalMallProducts,
} from '@/app/data/providers/local_mall';
import { AppLocationService } from '@/app/data/services/app_location_service';

/** The data of the mall's tab. Its parts load separately, so that a failure of one doesn't affect the others. */
export class MallHome {
  readonly banners = new Loaded(getLocalMallBanners);
  readonly channels = new Loaded(getLocalMallChannels);
  readonly products = new Loaded(async () => {
    // A retry of the products also loads the other parts, if these have failed.
    this.banners.open();
    this.channels.open();
    const place = AppLocationService.to.currentLocation;
    return (await getLocalMallProducts({ page: 1, place })).rows;
  });

  /** Shows products near the last known place at once, and reloads them if the phone has moved since. */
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
