import { page } from '@/app/core/navigation/entry';
import type { SignInArguments } from '../controllers/community_activity_signing_in_controller';
import { CommunityActivityClickSigninButtonView } from '../views/community_activity_click_signin_button_view';

declare global {
  interface PageTypes {
    '/square/community/communityActivityClickSignInButton': { args?: SignInArguments };
  }
}

export default page(CommunityActivityClickSigninButtonView);
