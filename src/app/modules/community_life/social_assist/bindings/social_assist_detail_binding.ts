import { page } from '@/app/core/navigation/entry';
import { SocialAssistDetailController } from '../controllers/social_assist_detail_controller';
import { SocialAssistDetailView } from '../views/social_assist_detail_view';

declare global {
  interface PageTypes {
    /** The `detailId` of a project, alone or in a map under "id" or "autoId". */
    '/social/assist/detail': { args?: unknown; result: undefined };
  }
}

export default page(SocialAssistDetailView, (entry) => entry.put(SocialAssistDetailController));
