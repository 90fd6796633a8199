import { page } from '@/app/core/navigation/entry';
import { AroundHelpResponseListController } from '../controllers/around_help_response_list_controller';
import { AroundHelpResponseListView } from '../views/around_help_response_list_view';

export default page(AroundHelpResponseListView, (entry) => entry.put(AroundHelpResponseListController));
