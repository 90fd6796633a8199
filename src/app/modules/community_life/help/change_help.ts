import { ensureDone } from '@/app/core/utils/ensure_done';
import { Unanswered } from '@/app/core/utils/failure';
import type { Int64 } from '@/app/core/utils/json_value';
import { closeAroundHelp, helpPaymentStatus } from '@/app/data/providers/around_help';

/**
 * Sends a change of a request for help. When no response arrives, `isDone` asks the server whether the change was made.
 * It also asks after a refusal, as an earlier attempt may have succeeded without a response. Otherwise, somebody else
 * has probably changed the request: the page is refreshed, and the error thrown.
 */
export async function changeHelp(
  send: () => Promise<unknown>,
  isDone: () => Promise<boolean>,
  refresh: () => Promise<unknown>,
) {
  try {
    await ensureDone(send, isDone);
  } catch (error) {
    if (!(error instanceof Unanswered) && (await isDone().catch(() => false))) return;
    refresh();
    throw error;
  }
}

export const closeHelp = (id: Int64, refresh: () => Promise<unknown>) =>
  changeHelp(
    () => closeAroundHelp(id),
    async () => (await helpPaymentStatus(id)) === 'cancelled',
    refresh,
  );
