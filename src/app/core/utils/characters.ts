let segmenter: Intl.Segmenter | undefined;

/** Splits a text into characters as a reader sees them: an emoji is one, however many code units it takes. */
export function charactersOf(text: string) {
  // Created at its first use, as it would slow down the start of the app.
  segmenter ??= new Intl.Segmenter('zh');
  return segmenter.segment(text);
}

export const countCharacters = (text: string) => [...charactersOf(text)].length;
