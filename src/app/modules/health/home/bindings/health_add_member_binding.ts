import { page } from '@/app/core/navigation/entry';
import { HealthAddMemberController } from '../controllers/health_add_member_controller';
import { HealthAddMemberView } from '../views/health_add_member_view';

export interface SpokenMember {
  voiceTitle?: string;
  voiceName?: string;
  voicePhone?: string;
  voiceCode?: string;
}

declare global {
  interface PageTypes {
    '/health/add-member': { args?: SpokenMember };
  }
}

export default page(HealthAddMemberView, (entry) => entry.put(HealthAddMemberController));
