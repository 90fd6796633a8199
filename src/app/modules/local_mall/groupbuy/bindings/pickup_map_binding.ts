import { page } from '@/app/core/navigation/entry';
import type { PickupSite } from '@/app/data/models/group_buying/group_news';
import { PickupMapView } from '../views/pickup_map_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/pickup-map': { args?: PickupSite };
  }
}

export default page(PickupMapView);
