import { page } from '@/app/core/navigation/entry';
import { SocialAssistRecordController } from '../controllers/social_assist_record_controller';
import { SocialAssistRecordView } from '../views/social_assist_record_view';

declare global {
  interface PageTypes {
    /** Tab 0 has the resident's own projects, tab 1 their donations. */
    '/social/assist/record': { args?: { tab?: number }; result: undefined };
  }
}

export default page(SocialAssistRecordView, (entry) => entry.put(SocialAssistRecordController));
