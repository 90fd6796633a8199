import { page } from '@/app/core/navigation/entry';
import { CharityHomeController } from '../controllers/charity_home_controller';
import { CharityHomeView } from '../views/charity_home_view';

/** The tab to begin with: "social" or "around". A number in one of the others also stands for "around". */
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
