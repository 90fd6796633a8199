import { expect, test } from 'vitest';
import { limitTyping } from '@/app/core/widgets/element/limit_typing';

// "|" stands for the caret after typing.
test.each([
  ['text within the limit stays', '林', '林小|', 3, '林小|'],
  ['a character beyond the limit is dropped', '林小满', '林小满意|', 3, '林小满|'],
  ['in the middle the new character is dropped, not the last one', '林小满', '林大|小满', 3, '林|小满'],
  ['a repeated letter is dropped where it was typed', 'aab', 'aaa|b', 3, 'aa|b'],
  ['a pasted text is cut to what fits', '林', '晓岚花园|林', 3, '晓岚|林'],
  ['a text pasted over a selection is cut, too', '林小满', '林阿姨家|', 3, '林阿姨|'],
  ['an emoji is one character and is never cut', '好', '好👨‍👩‍👧👍🏽|', 2, '好👨‍👩‍👧|'],
  ['emojis with the same first code unit are told apart', '😀', '😁😀|', 1, '😁|'],
  ['an accent and its letter are one character', 'cafe', 'cafe\u0301|', 4, 'cafe\u0301|'],
  ['a stored text above the limit may be shortened', '林小满阿姨', '林小满阿|', 3, '林小满阿|'],
  ['a stored text above the limit may not grow', '林小满阿姨', '林小满阿姨好|', 3, '林小满阿姨|'],
])('limits typed text: %s', (_, before, typed, max, expected) => {
  const { text, caret } = limitTyping(before, typed.replace('|', ''), typed.indexOf('|'), max);
  expect(`${text.slice(0, caret)}|${text.slice(caret)}`).toBe(expected);
});
