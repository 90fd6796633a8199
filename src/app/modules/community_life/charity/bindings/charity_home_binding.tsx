import { page } from '@/app/core/navigation/entry';
import { CharityHomeController } from '../controllers/charity_home_controller';
import { CharityHomeView } from '../views/charity_home_view';

declare global {
  interface PageTypes {
    /** `tab` is `social` or `around`. Any number under one of the other names also opens `around`. */
    '/charity/home': { args?: { tab?: string; around_type?: number; aroundType?: number } };
  }
}

export default page(CharityHomeView, (entry) => entry.put(CharityHomeController));
