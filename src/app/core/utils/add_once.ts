import { Unanswered } from './failure';

/**
 * Adds something that must not be on the server twice. When no answer comes, the server is asked whether it has it; while
 * that can't be found out either, as in a lift, the next try begins with the question.
 */
export class AddOnce {
  private isUnsure = false;

  /** It may have been sent already, as before the app was closed. */
  doubt() {
    this.isUnsure = true;
  }

  /** Completes when it is there, with the server's answer if there was one. */
  async run<Reply>(send: () => Promise<Reply>, isThere: () => Promise<boolean>): Promise<Reply | undefined> {
    if (this.isUnsure && (await isThere())) {
      this.isUnsure = false;
      return undefined;
    }
    this.isUnsure = false;
    try {
      return await send();
    } catch (error) {
      if (!(error instanceof Unanswered)) throw error;
      const found = await isThere().catch(() => undefined);
      if (found) return undefined;
      this.isUnsure = found === undefined;
      throw error;
    }
  }
}
