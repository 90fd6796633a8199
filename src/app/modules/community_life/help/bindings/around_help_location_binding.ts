import { page } from '@/app/core/navigation/entry';
import { AroundHelpLocationView } from '../views/around_help_location_view';

declare global {
  interface PageTypes {
    '/periphery/map/location': { args: { lat?: string; lon?: string; name?: string; address?: string } };
  }
}

export default page(AroundHelpLocationView);
