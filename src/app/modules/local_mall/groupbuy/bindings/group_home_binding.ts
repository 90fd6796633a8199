import { page } from '@/app/core/navigation/entry';
import { GroupHomeController } from '../controllers/group_home_controller';
import { GroupHomeView } from '../views/group_home_view';

export default page(GroupHomeView, (entry) => entry.put(GroupHomeController));
