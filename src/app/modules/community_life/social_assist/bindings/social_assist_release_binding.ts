import { page } from '@/app/core/navigation/entry';
import { SocialAssistReleaseView } from '../views/social_assist_release_view';

export default page(SocialAssistReleaseView);
