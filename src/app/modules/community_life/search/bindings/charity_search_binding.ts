import { page } from '@/app/core/navigation/entry';
import { CharitySearch } from '../controllers/charity_search';
import { CharitySearchView } from '../views/charity_search_view';

export default page(CharitySearchView, (entry) => entry.put(CharitySearch));
