import { page } from '@/app/core/navigation/entry';
import { CommunityGroupbuyHomeController } from '../controllers/community_groupbuy_home_controller';
import { CommunityGroupbuyHomeView } from '../views/community_groupbuy_home_view';

export default page(CommunityGroupbuyHomeView, (entry) => entry.put(CommunityGroupbuyHomeController));
