import { page } from '@/app/core/navigation/entry';
import { AroundHelpHomeController } from '../controllers/around_help_home_controller';
import { AroundHelpHomeView } from '../views/around_help_home_view';

declare global {
  interface PageTypes {
    /** Shows the list with `showType` 1, else the map; only one kind of help with `helpType`, or else `state`. */
    '/welfare/arount/assist/home': { args?: { showType?: number; helpType?: number; state?: number } };
  }
}

export default page(AroundHelpHomeView, (entry) => entry.put(AroundHelpHomeController));
