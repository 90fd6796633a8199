import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HelpManagePayController } from '../controllers/help_manage_pay_controller';
import { HelpManagePayView } from '../views/help_manage_pay_view';

declare global {
  interface PageTypes {
    /** Answers true when the request is paid, or may be: then its list will tell. */
    '/help/manage/pay': { args: { circumId: Int64 }; result: true };
  }
}

export default page(HelpManagePayView, (entry) => entry.put(HelpManagePayController));
