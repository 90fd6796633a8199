import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HelpManagePayController } from '../controllers/help_manage_pay_controller';
import { HelpManagePayView } from '../views/help_manage_pay_view';

declare global {
  interface PageTypes {
    /**
     * Resolves to true unless the request still has to be paid: it is paid or closed, or a payment is pending. `money`
     * is what is to pay, in yuan.
     */
    '/help/manage/pay': { args: { circumId: Int64; money?: string }; result: true };
  }
}

export default page(HelpManagePayView, (entry) => entry.put(HelpManagePayController));
