import { page } from '@/app/core/navigation/entry';
import { HelpManageDetailView } from '../views/help_manage_detail_view';

export default page(HelpManageDetailView);
