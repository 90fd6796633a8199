import { page } from '@/app/core/navigation/entry';
import {
  MineSocialListController,
  type MineSocialListType,
} from '../controllers/mine_social_list_controller';
import { MineSocialListView } from '../views/mine_social_list_view';

declare global {
  interface PageTypes {
    '/mine/social-list': { args?: MineSocialListType };
  }
}

export default page(MineSocialListView, (entry) => entry.put(MineSocialListController));
