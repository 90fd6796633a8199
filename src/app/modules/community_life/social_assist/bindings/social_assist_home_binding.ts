import { page } from '@/app/core/navigation/entry';
import { SocialAssistHomeController } from '../controllers/social_assist_home_controller';
import { SocialAssistHomeView } from '../views/social_assist_home_view';

export default page(SocialAssistHomeView, (entry) => entry.put(SocialAssistHomeController));
