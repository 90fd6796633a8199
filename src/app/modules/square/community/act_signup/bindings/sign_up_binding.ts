import { page } from '@/app/core/navigation/entry';
import type { CommunityActiveModel } from '@/app/data/models/community_active_model';
import { SignUpController } from '../controllers/sign_up_controller';
import { SignUpView } from '../views/sign_up_view';

declare global {
  interface PageTypes {
    '/square/community/act-signup': { args: CommunityActiveModel; result: true };
  }
}

export default page(SignUpView, (entry) => entry.put(SignUpController));
