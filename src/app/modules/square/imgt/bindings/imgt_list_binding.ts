import { page } from '@/app/core/navigation/entry';
import { ImgtListView } from '../views/imgt_list_view';

export default page(ImgtListView);
