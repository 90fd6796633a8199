import { page } from '@/app/core/navigation/entry';
import { CharitySearchController } from '../controllers/charity_search_controller';
import { CharitySearchView } from '../views/charity_search_view';

export default page(CharitySearchView, (entry) => entry.put(CharitySearchController));
