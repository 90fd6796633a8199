import { page } from '@/app/core/navigation/entry';
import { AidSearch } from '../controllers/aid_search';
import { AidSearchView } from '../views/aid_search_view';

export default page(AidSearchView, (entry) => entry.put(AidSearch));
