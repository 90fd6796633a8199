import { Unanswered } from '@/app/core/utils/failure';

/**
 * Sends something that must not be published twice. When no answer comes, the server is asked whether it has it; while
 * that can't be found out either, the next try begins with the question.
 */
export class PublishOnce {
  private isUnsure = false;

  /** Completes when it is published. */
  async run(send: () => Promise<unknown>, isPublished: () => Promise<boolean>) {
    if (this.isUnsure && (await isPublished())) return;
    this.isUnsure = false;
    try {
      await send();
    } catch (error) {
      if (!(error instanceof Unanswered)) throw error;
      this.isUnsure = true;
      const isThere = await isPublished().catch(() => undefined);
      if (isThere) return;
      this.isUnsure = isThere === undefined;
      throw error;
    }
  }
}
