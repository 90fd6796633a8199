/** An error whose message is written for the resident. `String(failure)` gives only the message, without "Error: ". */
export class Failure extends Error {
  override toString() {
    return this.message;
  }
}

/** The resident was signed out meanwhile. The message is empty and isn't shown, as the sign-in page says enough. */
export class SignedOut extends Failure {
  /** `mayBeDone`: a change was on its way, and the server may have made it. */
  constructor(readonly mayBeDone = false) {
    super();
  }
}

/** A change was sent but no answer came, so the server may have made it. After a payment, don't offer to pay again. */
export class Unanswered extends Failure {}

/** The change is no longer possible, because somebody else has changed the record since it was shown. */
export class Outdated extends Failure {}

/** The text of anything that was thrown. */
export const failureText = (error: unknown): string =>
  error instanceof Error ? error.message : String(error ?? '');

const withoutPrefixes = (prefixes: string[], error: unknown) =>
  prefixes.reduce((text, prefix) => text.replace(prefix, ''), failureText(error)).trim();

const technical = ['Exception: ', 'http请求失败:', 'http请求失败 Error:'];

/** The text to show to the resident: "温馨提示:" from the server client, and the reason. */
export const noticeText = (error: unknown) => withoutPrefixes(technical, error);

/** Only the reason, without "温馨提示:", to put after words of your own. */
export const reasonText = (error: unknown) =>
  withoutPrefixes([...technical, '请求失败:', '温馨提示:'], error);

/** The text to show when something couldn't be loaded. Only empty after a sign-out, when nobody waits for it. */
export const loadFailureText = (error: unknown, describe = noticeText) =>
  error instanceof SignedOut ? '' : describe(error) || '加载失败';
