import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import type { MessageKind } from '@/app/data/providers/around_help';
import { AroundHelpResponseListController } from '../controllers/around_help_response_list_controller';
import { AroundHelpResponseListView } from '../views/around_help_response_list_view';

declare global {
  interface PageTypes {
    '/periphery/circum/responses': { args: { circumId: Int64; type: MessageKind } };
  }
}

export default page(AroundHelpResponseListView, (entry) => entry.put(AroundHelpResponseListController));
