import { page } from '@/app/core/navigation/entry';
import { SearchHomeController } from '../controllers/search_home_controller';
import { SearchHomeView } from '../views/search_home_view';

export default page(SearchHomeView, (entry) => entry.put(SearchHomeController));
