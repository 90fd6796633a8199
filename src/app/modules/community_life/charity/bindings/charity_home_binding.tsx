import { page } from '@/app/core/navigation/entry';
import { CharityHomeController } from '../controllers/charity_home_controller';
import { CharityHomeView } from '../views/charity_home_view';

/** `tab` is the one to begin with: "social" or "around". A number under one of the other names means "around". */
interface CharityHome {
  args?: { tab?: string; around_type?: number; aroundType?: number };
}

declare global {
  interface PageTypes {
    '/charity/home': CharityHome;
    /** The same page, with a bar for messages and signing in. */
    '/community/activity/home': CharityHome;
  }
}

export default page(CharityHomeView, (entry) => entry.put(CharityHomeController));
