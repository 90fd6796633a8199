import { page } from '@/app/core/navigation/entry';
import { CommunityActivitySigningInStatusView } from '../views/community_activity_signing_in_status_view';

export default page(CommunityActivitySigningInStatusView);
