import { page } from '@/app/core/navigation/entry';
import { HelpManageApplyView } from '../views/help_manage_apply_view';

export default page(HelpManageApplyView);
