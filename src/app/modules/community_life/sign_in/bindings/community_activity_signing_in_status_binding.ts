import { page } from '@/app/core/navigation/entry';
import type { SignInArguments } from '../controllers/community_activity_signing_in_controller';
import { CommunityActivitySigningInStatusView } from '../views/community_activity_signing_in_status_view';

declare global {
  interface PageTypes {
    '/square/community/communityActivitySigningInStatus': { args?: SignInArguments };
  }
}

export default page(CommunityActivitySigningInStatusView);
