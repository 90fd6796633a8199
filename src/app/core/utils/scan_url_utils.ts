export const ScanUrlUtils = {
  /** The web page that a scanned text leads to; undefined for any other text. */
  tryParseHttpUrl(text: string): URL | undefined {
    // `URL` also accepts "http:123", which is a code that only begins like an address.
    if (!/^\s*https?:\/\/[^/]/i.test(text)) return undefined;
    try {
      return new URL(text.trim());
    } catch {
      return undefined;
    }
  },
};
