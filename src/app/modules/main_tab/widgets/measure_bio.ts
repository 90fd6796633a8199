const more = '......更多';

/**
 * The longest beginning of a text that fits on one line together with "......更多"; nothing when the whole text fits
 * anyway. `fits` says whether a text fits.
 */
export function truncateForMore(text: string, fits: (text: string) => boolean): string | undefined {
  if (fits(text)) return undefined;
  let low = 0;
  let high = text.length;
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (fits(text.slice(0, middle) + more)) low = middle;
    else high = middle - 1;
  }
  // Half an emoji would show as a box.
  return text.slice(0, low).replace(/[\uD800-\uDBFF]$/, '');
}
