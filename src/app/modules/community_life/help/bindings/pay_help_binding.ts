import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { PayHelp } from '../controllers/pay_help';
import { PayHelpView } from '../views/pay_help_view';

declare global {
  interface PageTypes {
    /** Answers true when the request is paid, or may be: then its list will tell. */
    '/help/manage/pay': { args: { circumId: Int64 }; result: true };
  }
}

export default page(PayHelpView, (entry) => entry.put(PayHelp));
