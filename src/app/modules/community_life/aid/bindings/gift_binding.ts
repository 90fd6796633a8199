import { page } from '@/app/core/navigation/entry';
import type { AidProject } from '@/app/data/models/charity';
import { GiftForm } from '../controllers/gift_form';
import { GiftView } from '../views/gift_view';

declare global {
  interface PageTypes {
    /** Answers true after a gift. */
    '/social/assist/help': { args: AidProject; result: true };
  }
}

export default page(GiftView, (entry) => entry.put(GiftForm));
