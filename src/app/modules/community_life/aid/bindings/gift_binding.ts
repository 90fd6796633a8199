import { page } from '@/app/core/navigation/entry';
import type { AidProject } from '@/app/data/models/charity';
import { GiftForm } from '../controllers/gift_form';
import { GiftView } from '../views/gift_view';

declare global {
  interface PageTypes {
    '/social/assist/help': { args?: AidProject; result: undefined };
  }
}

export default page(GiftView, (entry) => entry.put(GiftForm));
