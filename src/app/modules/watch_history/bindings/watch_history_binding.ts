import { page } from '@/app/core/navigation/entry';
import { WatchHistoryController } from '../controllers/watch_history_controller';
import { WatchHistoryView } from '../views/watch_history_view';

export default page(WatchHistoryView, (entry) => entry.put(WatchHistoryController));
