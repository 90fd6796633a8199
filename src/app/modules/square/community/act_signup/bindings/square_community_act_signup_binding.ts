import { page } from '@/app/core/navigation/entry';
import type { ActivityModel } from '@/app/data/models/activity_model';
import { SquareCommunityActSignupController } from '../controllers/square_community_act_signup_controller';
import { SquareCommunityActSignupView } from '../views/square_community_act_signup_view';

declare global {
  interface PageTypes {
    '/square/community/act-signup': { args: ActivityModel; result: true };
  }
}

export default page(SquareCommunityActSignupView, (entry) => entry.put(SquareCommunityActSignupController));
