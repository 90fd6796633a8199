import { ensureDone } from '@/app/core/utils/ensure_done';
import { Unanswered } from '@/app/core/utils/failure';
import type { Int64 } from '@/app/core/utils/json_value';
import { closeAroundHelp, helpMoneyStand } from '@/app/data/providers/around_help';

/**
 * Changes something about a request; without an answer `isDone` finds out what became of it. A refusal can mean that an
 * earlier try got through while nobody could hear of it. Else somebody was quicker, mostly: the page then shows anew how
 * things stand.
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
    async () => (await helpMoneyStand(id)) === 'cancelled',
    refresh,
  );
