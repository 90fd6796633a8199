import { page } from '@/app/core/navigation/entry';
import type { MapPoint } from '@/app/core/utils/map_projection';
import {
  AroundHelpLocationPickerController,
  type ChosenPlace,
} from '../controllers/around_help_location_picker_controller';
import { AroundHelpLocationPickerView } from '../views/around_help_location_picker_view';

declare global {
  interface PageTypes {
    /** The map starts at the given point, or else at the resident's position. */
    '/periphery/map/picker': { args?: MapPoint; result: ChosenPlace };
  }
}

export default page(AroundHelpLocationPickerView, (entry) => entry.put(AroundHelpLocationPickerController));
