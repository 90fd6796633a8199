import { page } from '@/app/core/navigation/entry';
import { WatchHistorySearchController } from '../controllers/watch_history_search_controller';
import { WatchHistorySearchView } from '../views/watch_history_search_view';

declare global {
  interface PageTypes {
    /** Answers with the word to search for. */
    '/watch/history/search': { result: string };
  }
}

export default page(WatchHistorySearchView, (entry) => entry.put(WatchHistorySearchController));
