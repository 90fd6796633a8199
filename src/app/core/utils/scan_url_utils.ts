export const ScanUrlUtils = {
  /** The web page that a scanned text leads to; undefined for any other text. */
  tryParseHttpUrl(text: string): URL | undefined {
    // Without the slashes it's a code that only happens to begin like an address.
    if (!/^\s*https?:\/\/[^/]/i.test(text)) return undefined;
    try {
      return new URL(text.trim());
    } catch {
      return undefined;
    }
  },
};
