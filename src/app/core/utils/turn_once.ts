import { Unanswered } from './failure';
import { ifTold } from './if_told';

/**
 * For calls that turn something round each time, such as a like: whoever missed the answer and tapped again would undo it.
 * When no answer comes, the server is asked how it stands, and again before the next try.
 */
export class TurnOnce {
  /** What may have been turned all the same. */
  readonly #unsure = new Set<unknown>();

  /** Completes when the server has `what` as it `isDone`, with its answer if there was one. */
  async run<Reply>(
    what: unknown,
    send: () => Promise<Reply>,
    isDone: () => Promise<boolean>,
  ): Promise<Reply | undefined> {
    const isThere = async () => this.#unsure.has(what) && (await ifTold(isDone()));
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
