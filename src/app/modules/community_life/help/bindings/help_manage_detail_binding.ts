import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HelpManageDetailView } from '../views/help_manage_detail_view';

/** One of the resident's own requests. Each stage has its own page. */
interface HelpManageDetail {
  args: { circumId: Int64; state: number };
}

declare global {
  interface PageTypes {
    '/help/manage/publish-detail': HelpManageDetail;
    '/help/manage/volunteer-detail': HelpManageDetail;
    '/help/manage/complete': HelpManageDetail;
    '/help/manage/volunteer-complete': HelpManageDetail;
    '/help/manage/close': HelpManageDetail;
  }
}

export default page(HelpManageDetailView);
