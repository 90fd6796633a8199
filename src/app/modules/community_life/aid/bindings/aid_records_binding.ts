import { page } from '@/app/core/navigation/entry';
import { AidRecords } from '../controllers/aid_records';
import { AidRecordsView } from '../views/aid_records_view';

declare global {
  interface PageTypes {
    /** Tab 1 has what the resident gave. */
    '/social/assist/record': { args?: { tab?: number }; result: undefined };
  }
}

export default page(AidRecordsView, (entry) => entry.put(AidRecords));
