import { page } from '@/app/core/navigation/entry';
import { AroundHelpLocationView } from '../views/around_help_location_view';

declare global {
  interface PageTypes {
    /** The assistant may name the point `latitude` and `longitude`. */
    '/periphery/map/location': {
      args: {
        lat?: string;
        lon?: string;
        latitude?: string;
        longitude?: string;
        name?: string;
        address?: string;
      };
    };
  }
}

export default page(AroundHelpLocationView);
