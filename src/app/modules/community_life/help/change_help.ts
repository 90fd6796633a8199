import { ensureDone } from '@/app/core/utils/ensure_done';

/**
 * Changes something about a request; without an answer `isDone` finds out what became of it. A refusal mostly means
 * that somebody else was quicker: the page then shows anew how things stand.
 */
export async function changeHelp(
  send: () => Promise<unknown>,
  isDone: () => Promise<boolean>,
  refresh: () => Promise<unknown>,
) {
  try {
    await ensureDone(send, isDone);
  } catch (error) {
    refresh();
    throw error;
  }
}
