/** A random UUID. `crypto.randomUUID` is missing on HTTP pages, such as the dev server's on a phone. */
export const randomUuid = (): string =>
  '10000000-1000-4000-8000-100000000000'.replace(/[018]/g, (digit) => {
    const [random = 0] = crypto.getRandomValues(new Uint8Array(1));
    // The 8 keeps its upper two bits, which name the variant.
    return digit === '8' ? (8 + (random & 3)).toString(16) : (random & 15).toString(16);
  });
