import { page } from '@/app/core/navigation/entry';
import type { HelpDetail } from '@/app/data/models/mutual_help';
import { ApplyForm } from '../controllers/apply_form';
import { ApplyView } from '../views/apply_view';

declare global {
  interface PageTypes {
    /** Answers true after an application. */
    '/periphery/circum/apply': { args: HelpDetail; result: true };
  }
}

export default page(ApplyView, (entry) => entry.put(ApplyForm));
