import { page } from '@/app/core/navigation/entry';
import type { SocialAssistModel } from '@/app/data/models/social_assist';
import { SocialAssistHelpController } from '../controllers/social_assist_help_controller';
import { SocialAssistHelpView } from '../views/social_assist_help_view';

declare global {
  interface PageTypes {
    '/social/assist/help': { args?: SocialAssistModel; result: undefined };
  }
}

export default page(SocialAssistHelpView, (entry) => entry.put(SocialAssistHelpController));
