import { page } from '@/app/core/navigation/entry';
import { CharityHome } from '../../charity/controllers/charity_home';
import { CommunityShell } from '../controllers/community_shell';
import { CommunityShellView } from '../views/community_shell_view';

export default page(CommunityShellView, (entry) => {
  entry.put(CommunityShell);
  entry.put(CharityHome);
});
