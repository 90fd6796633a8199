import { makeObservable, observableRef } from 'mobx';
import { Unanswered } from './failure';
import { ifTold } from './if_told';

/**
 * Adds something that must not be on the server twice. When no answer comes, the server is asked whether it has it, and
 * again before the next try: it may have arrived late.
 */
export class AddOnce {
  /**
   * What was there before the first try, by its ids, where the same may be there twice with good reason. A draft keeps it,
   * and thereby that there was a try.
   */
  earlier?: readonly unknown[] = undefined;
  private isUnsure = false;

  constructor() {
    makeObservable(this, { earlier: observableRef });
  }

  /** It may have been sent already, as before the app was closed. */
  doubt() {
    this.isUnsure = true;
  }

  /** With what a draft has kept of `earlier`. */
  resume(earlier: unknown) {
    if (!Array.isArray(earlier)) return;
    this.earlier = earlier;
    this.doubt();
  }

  /** Asks before the first try. Where nobody tells, nothing is there: a later answer may have this one among the older. */
  async noteEarlier(ask: () => Promise<readonly { id: unknown }[]>) {
    this.earlier ??= ((await ifTold(ask())) ?? []).map(({ id }) => id);
  }

  isNew(id: unknown) {
    return !this.earlier?.includes(id);
  }

  /** Completes when it is there, with the server's answer if there was one. */
  async run<Reply>(send: () => Promise<Reply>, isThere: () => Promise<boolean>): Promise<Reply | undefined> {
    const reply = this.isUnsure && (await isThere()) ? undefined : await this.send(send, isThere);
    this.isUnsure = false;
    this.earlier = undefined;
    return reply;
  }

  private async send<Reply>(send: () => Promise<Reply>, isThere: () => Promise<boolean>) {
    try {
      return await send();
    } catch (error) {
      // What got lost before may have arrived since, and be why this one is refused.
      this.isUnsure ||= error instanceof Unanswered;
      if (this.isUnsure && (await isThere().catch(() => false))) return undefined;
      throw error;
    }
  }
}
