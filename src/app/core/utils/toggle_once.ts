import { bestEffort } from './best_effort';
import { Unanswered } from './failure';

/**
 * For calls that toggle something, such as a like, where a second call would undo the first. When no answer comes, it
 * asks the server for the current state, and again before the next attempt.
 */
export class ToggleOnce {
  /** What the server may have toggled although no answer came. */
  readonly #unsure = new Set<unknown>();

  /**
   * Toggles `what`, unless `isDone` finds that a lost call has done so. Resolves to the server's answer, or to
   * undefined if there was none.
   */
  async run<Reply>(
    what: unknown,
    send: () => Promise<Reply>,
    isDone: () => Promise<boolean>,
  ): Promise<Reply | undefined> {
    const isThere = async () => this.#unsure.has(what) && (await bestEffort(isDone()));
    let reply: Reply | undefined;
    if (!(await isThere())) {
      try {
        reply = await send();
      } catch (error) {
        if (error instanceof Unanswered) this.#unsure.add(what);
        if (!(await isThere())) throw error;
      }
    }
    this.#unsure.delete(what);
    return reply;
  }
}
