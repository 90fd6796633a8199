import { Unanswered } from './failure';

/** Sends a change. When no answer came, `isDone` finds out whether the server made it all the same. */
export async function ensureDone(change: () => Promise<unknown>, isDone: () => Promise<boolean>) {
  try {
    await change();
  } catch (error) {
    if (!(error instanceof Unanswered) || !(await isDone().catch(() => false))) throw error;
  }
}

/** Sends a change that may arrive twice without harm: when no answer came, it is sent once more. */
export const ensureSent = <Reply>(change: () => Promise<Reply>): Promise<Reply> =>
  change().catch((error) => {
    if (error instanceof Unanswered) return change();
    throw error;
  });
