import { Loaded } from '@/app/core/utils/loaded';
import { PagedList } from '@/app/core/utils/paged_list';
import type { MallProduct } from '@/app/data/models/mall_product';
import {
  getHomeServiceCategoryType,
  getHomeServiceIndex,
  getHomeServiceProducts,
} from '@/app/data/providers/home_service';
import { AppLocationService } from '@/app/data/services/app_location_service';

/** The entrance to services at home. */
export class HomeServices {
  readonly top = new Loaded(getHomeServiceIndex);
  readonly categories = new Loaded(async () => {
    const found = await getHomeServiceCategoryType();
    return found.length > 0 ? found : (await getHomeServiceIndex()).categories;
  });
  readonly products = new PagedList<MallProduct>((page) => {
    // Trying again also brings what failed with them.
    this.top.open();
    this.categories.open();
    return getHomeServiceProducts({ page, place: AppLocationService.to.currentLocation });
  });

  refreshHomeServiceData = () =>
    Promise.all([this.top.refresh(), this.categories.refresh(), this.products.refresh()]);
}
