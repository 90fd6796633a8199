import { charactersOf } from '@/app/core/utils/characters';

/**
 * Cuts newly typed or pasted text, so that no more than `max` characters remain. Text that was there before stays.
 * `before` and `after` are the field's text around the change, and `caret` is the cursor's position after it.
 */
export function limitTyping(before: string, after: string, caret: number, max: number) {
  const all = [...charactersOf(after)];
  const excess = all.length - max;
  if (excess <= 0) return { text: after, caret };

  const unchangedEnd = after.length - caret;
  const longestStart = Math.min(before.length - unchangedEnd, caret);
  let start = 0;
  while (start < longestStart && before[start] === after[start]) start++;

  const typed = all.filter(({ index }) => index >= start && index < caret);
  const cut = typed.slice(-excess)[0]?.index ?? caret;
  return { text: after.slice(0, cut) + after.slice(caret), caret: cut };
}
