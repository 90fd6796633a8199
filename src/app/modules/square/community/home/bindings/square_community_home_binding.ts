import { page } from '@/app/core/navigation/entry';
import { SquareCommunityHomeController } from '../controllers/square_community_home_controller';
import { SquareCommunityHomeView } from '../views/square_community_home_view';

export default page(SquareCommunityHomeView, (entry) => entry.put(SquareCommunityHomeController));
