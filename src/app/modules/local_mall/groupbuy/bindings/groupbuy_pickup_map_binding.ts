import { page } from '@/app/core/navigation/entry';
import type { GroupbuyLocationModel } from '@/app/data/models/groupbuy/groupbuy_portal';
import { GroupbuyPickupMapView } from '../views/groupbuy_pickup_map_view';

declare global {
  interface PageTypes {
    '/local-mall/groupbuy/pickup-map': { args?: GroupbuyLocationModel };
  }
}

export default page(GroupbuyPickupMapView);
