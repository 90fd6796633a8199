import { page } from '@/app/core/navigation/entry';
import { CommunityActivityView } from '../views/community_activity_view';

export default page(CommunityActivityView);
