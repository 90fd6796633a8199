import { page } from '@/app/core/navigation/entry';
import { CharityHomeController } from '../../charity/controllers/charity_home_controller';
import { CommunityLifeShellController } from '../controllers/community_life_shell_controller';
import { CommunityActivityHomeView } from '../views/community_activity_home_view';

export default page(CommunityActivityHomeView, (entry) => {
  entry.put(CommunityLifeShellController);
  entry.put(CharityHomeController);
});
