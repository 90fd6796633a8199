import { page } from '@/app/core/navigation/entry';
import { AroundHelpHomeController } from '../controllers/around_help_home_controller';
import { AroundHelpHomeView } from '../views/around_help_home_view';

declare global {
  interface PageTypes {
    /** With `showType` 1 it begins with its list. `state` is another name of `helpType`, the kind to show; 0 for all. */
    '/welfare/arount/assist/home': { args?: { showType?: number; helpType?: number; state?: number } };
  }
}

export default page(AroundHelpHomeView, (entry) => entry.put(AroundHelpHomeController));
