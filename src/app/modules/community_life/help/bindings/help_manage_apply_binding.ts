import { page } from '@/app/core/navigation/entry';
import type { Int64 } from '@/app/core/utils/json_value';
import { HelpManageApplyView } from '../views/help_manage_apply_view';

/**
 * The request that the resident has applied for, and their application (`responseId`). The assistant may name the
 * request `id` or `autoId`.
 */
interface HelpManageApply {
  args: { circumId: Int64; responseId: Int64; responseState?: number } | { id: Int64 } | { autoId: Int64 };
}

declare global {
  interface PageTypes {
    '/help/manage/apply-detail': HelpManageApply;
    '/help/manage/apply-complete': HelpManageApply;
  }
}

export default page(HelpManageApplyView);
