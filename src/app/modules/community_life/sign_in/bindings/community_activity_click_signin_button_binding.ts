import { page } from '@/app/core/navigation/entry';
import { CommunityActivityClickSigninButtonView } from '../views/community_activity_click_signin_button_view';

export default page(CommunityActivityClickSigninButtonView);
