import { page } from '@/app/core/navigation/entry';
import type { AroundHelpDetailModel } from '@/app/data/models/around_help';
import { AroundHelpApplyController } from '../controllers/around_help_apply_controller';
import { AroundHelpApplyView } from '../views/around_help_apply_view';

declare global {
  interface PageTypes {
    /** Resolves to true once the resident has applied. */
    '/periphery/circum/apply': { args: AroundHelpDetailModel; result: true };
  }
}

export default page(AroundHelpApplyView, (entry) => entry.put(AroundHelpApplyController));
