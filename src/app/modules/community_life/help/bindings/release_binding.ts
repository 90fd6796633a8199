import { page } from '@/app/core/navigation/entry';
import type { HelpDraft } from '@/app/data/models/mutual_help';
import { ReleaseForm } from '../controllers/release_form';
import { ReleaseView } from '../views/release_view';

declare global {
  interface PageTypes {
    /** Answers true when something was published or kept as a draft. */
    '/welfare/arount/assist/release': { args?: { draft?: HelpDraft }; result: true };
  }
}

export default page(ReleaseView, (entry) => entry.put(ReleaseForm));
