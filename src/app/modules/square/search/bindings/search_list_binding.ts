import { page } from '@/app/core/navigation/entry';
import { SearchListController } from '../controllers/search_list_controller';
import { SearchListView } from '../views/search_list_view';

declare global {
  interface PageTypes {
    /** The word to search for. */
    '/search/list': { args?: string };
  }
}

export default page(SearchListView, (entry) => entry.put(SearchListController));
