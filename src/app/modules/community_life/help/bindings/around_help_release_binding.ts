import { page } from '@/app/core/navigation/entry';
import type { AroundHelpDraftModel } from '@/app/data/models/around_help';
import { AroundHelpReleaseController } from '../controllers/around_help_release_controller';
import { AroundHelpReleaseView } from '../views/around_help_release_view';

declare global {
  interface PageTypes {
    /** Resolves to true when a request was published or saved as a draft. */
    '/welfare/arount/assist/release': { args?: { draft?: AroundHelpDraftModel }; result: true };
  }
}

export default page(AroundHelpReleaseView, (entry) => entry.put(AroundHelpReleaseController));
