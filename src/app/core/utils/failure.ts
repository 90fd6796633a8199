/** What the app throws. Its text is meant for the resident and stands alone, without "Error: ". */
export class Failure extends Error {
  override toString() {
    return this.message;
  }
}

/** The resident was signed out meanwhile. The sign-in page says enough: its text is empty, and empty texts are not shown. */
export class SignedOut extends Failure {
  /** `mayBeDone`: a change was on its way, and the server may have made it. */
  constructor(readonly mayBeDone = false) {
    super();
  }
}

/** A change was sent and nothing came back: the server may have made it. Whoever pays must not offer to pay again. */
export class Unanswered extends Failure {}

/** Somebody else has changed the record since it was shown, so that this can't be done with it any more. */
export class Outdated extends Failure {}

/** The text of anything that was thrown. */
export const failureText = (error: unknown): string =>
  error instanceof Error ? error.message : String(error ?? '');

const without = (prefixes: string[], error: unknown) =>
  prefixes.reduce((text, prefix) => text.replace(prefix, ''), failureText(error)).trim();

const technical = ['Exception: ', 'http请求失败:', 'http请求失败 Error:'];

/** What residents read: the server client's "温馨提示:" and the reason. */
export const noticeText = (error: unknown) => without(technical, error);

/** Only the reason, for texts that have a beginning of their own. */
export const reasonText = (error: unknown) => without([...technical, '请求失败:', '温馨提示:'], error);

/** Why something couldn't be loaded, which is never left out. Whoever was signed out meanwhile doesn't wait for it any more. */
export const loadFailure = (error: unknown, describe = noticeText) =>
  error instanceof SignedOut ? '' : describe(error) || '加载失败';
