import { Unanswered } from '@/app/core/utils/failure';

/**
 * Sends something that must not be published twice. When no answer comes, the server is asked whether it has it; while
 * that can't be found out either, the next try begins with the question.
 */
export class PublishOnce {
  private isUnsure = false;

  /** Completes when it is published, with the server's answer if there was one. */
  async run<Reply>(
    send: () => Promise<Reply>,
    isPublished: () => Promise<boolean>,
  ): Promise<Reply | undefined> {
    if (this.isUnsure && (await isPublished())) return undefined;
    this.isUnsure = false;
    try {
      return await send();
    } catch (error) {
      if (!(error instanceof Unanswered)) throw error;
      this.isUnsure = true;
      const isThere = await isPublished().catch(() => undefined);
      if (isThere) return undefined;
      this.isUnsure = isThere === undefined;
      throw error;
    }
  }
}
