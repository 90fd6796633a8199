let segmenter: Intl.Segmenter | undefined;

/** As a reader sees them: an emoji is one, however many code units it takes. */
export function charactersOf(text: string) {
  // Made at its first use: the start of the app has no time for it.
  segmenter ??= new Intl.Segmenter('zh');
  return segmenter.segment(text);
}

export const countCharacters = (text: string) => [...charactersOf(text)].length;
