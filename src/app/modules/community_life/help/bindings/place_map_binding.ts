import { page } from '@/app/core/navigation/entry';
import type { MapPoint } from '@/app/core/utils/map_projection';
import { type ChosenPlace, PlaceMap } from '../controllers/place_map';
import { PlaceMapView } from '../views/place_map_view';

declare global {
  interface PageTypes {
    /** Begins at that point, or where the resident is. */
    '/periphery/map/picker': { args?: MapPoint; result: ChosenPlace };
  }
}

export default page(PlaceMapView, (entry) => entry.put(PlaceMap));
