import { page } from '@/app/core/navigation/entry';
import { ActivityListView } from '../views/activity_list_view';

export default page(ActivityListView);
