/** What the app throws. Its text is meant for the resident and stands alone, without "Error: ". */
export class Failure extends Error {
  override toString() {
    return this.message;
  }
}

/**
 * The resident was signed out while a change was on its way: nothing was done, and the sign-in page says enough.
 * Its text is empty, and empty texts are not shown.
 */
export class SignedOut extends Failure {}

/** The text of anything that was thrown. */
export const failureText = (error: unknown): string =>
  error instanceof Error ? error.message : String(error ?? '');

const prefixes = ['Exception: ', 'http请求失败:', 'http请求失败 Error:', '请求失败:', '温馨提示:'];

/** The same without the prefixes that earlier layers put before the reason. */
export function reasonText(error: unknown): string {
  let text = failureText(error);
  for (const prefix of prefixes) text = text.replace(prefix, '');
  return text.trim();
}
