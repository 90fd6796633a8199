import { makeObservable, observableRef } from 'mobx';
import { bestEffort } from './best_effort';
import { Unanswered } from './failure';

/**
 * Adds something that must not be on the server twice. When no answer comes, it asks the server whether the record
 * exists, and again before the next attempt: the first one may have arrived late.
 */
export class AddOnce {
  /**
   * The ids of the records that existed before the first attempt. Needed where equal records are allowed, to tell the
   * new one from the older ones. A draft stores them, which also shows that there was an attempt.
   */
  earlier?: readonly unknown[] = undefined;
  private isUnsure = false;
  /** A request has been sent and is still waiting for its answer. */
  isWaiting = false;

  constructor() {
    makeObservable(this, { earlier: observableRef });
  }

  /** Call this when the record may have been sent already, such as before a restart of the app. */
  markMaybeSent() {
    this.isUnsure = true;
  }

  /** Continues with the `earlier` of a draft. */
  resume(earlier: unknown) {
    if (!Array.isArray(earlier)) return;
    this.earlier = earlier;
    this.markMaybeSent();
  }

  /**
   * Fetches `earlier` before the first attempt. If that fails, it counts as empty and isn't fetched later: the list
   * might then include the new record.
   */
  async noteEarlier(ask: () => Promise<readonly { id: unknown }[]>) {
    this.earlier ??= ((await bestEffort(ask())) ?? []).map(({ id }) => id);
  }

  isNew(id: unknown) {
    return !this.earlier?.includes(id);
  }

  /** Sends the record unless the server has it. Resolves to the server's answer, or to undefined if there was none. */
  async run<Reply>(send: () => Promise<Reply>, isThere: () => Promise<boolean>): Promise<Reply | undefined> {
    const reply = this.isUnsure && (await isThere()) ? undefined : await this.send(send, isThere);
    this.isUnsure = false;
    this.earlier = undefined;
    return reply;
  }

  private async send<Reply>(send: () => Promise<Reply>, isThere: () => Promise<boolean>) {
    this.isWaiting = true;
    try {
      return await send();
    } catch (error) {
      // An earlier attempt may have arrived since, and be the reason why this one is refused.
      this.isUnsure ||= error instanceof Unanswered;
      if (this.isUnsure && (await isThere().catch(() => false))) return undefined;
      throw error;
    } finally {
      this.isWaiting = false;
    }
  }
}
