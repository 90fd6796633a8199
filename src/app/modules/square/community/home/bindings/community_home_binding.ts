import { page } from '@/app/core/navigation/entry';
import { CommunityHomeController } from '../controllers/community_home_controller';
import { CommunityHomeView } from '../views/community_home_view';

export default page(CommunityHomeView, (entry) => entry.put(CommunityHomeController));
