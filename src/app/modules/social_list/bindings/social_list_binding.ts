import { page } from '@/app/core/navigation/entry';
import { SocialListController, type SocialListType } from '../controllers/social_list_controller';
import { SocialListView } from '../views/social_list_view';

declare global {
  interface PageTypes {
    '/mine/social-list': { args?: SocialListType };
  }
}

export default page(SocialListView, (entry) => entry.put(SocialListController));
