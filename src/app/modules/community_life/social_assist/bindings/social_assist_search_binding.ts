import { page } from '@/app/core/navigation/entry';
import { SocialAssistSearchController } from '../controllers/social_assist_search_controller';
import { SocialAssistSearchView } from '../views/social_assist_search_view';

export default page(SocialAssistSearchView, (entry) => entry.put(SocialAssistSearchController));
