import { expect, test } from 'vitest';
import { limitTyping } from '@/app/core/widgets/element/limit_typing';

// "|" stands for the caret after typing.
test.each([
  ['fits', '林', '林小|', 3, '林小|'],
  ['one too many at the end', '林小满', '林小满意|', 3, '林小满|'],
  ['in the middle, where the end stays whole', '林小满', '林大|小满', 3, '林|小满'],
  ['the same letter again', 'aab', 'aaa|b', 3, 'aa|b'],
  ['a paste of which some fits', '林', '晓岚花园|林', 3, '晓岚|林'],
  ['a paste over a selection', '林小满', '林阿姨家|', 3, '林阿姨|'],
  ['an emoji is one character and is never cut', '好', '好👨‍👩‍👧👍🏽|', 2, '好👨‍👩‍👧|'],
  ['emojis that share their first half', '😀', '😁😀|', 1, '😁|'],
  ['an accent joins its letter', 'cafe', 'cafe\u0301|', 4, 'cafe\u0301|'],
  ['a stored text that was longer may be shortened', '林小满阿姨', '林小满阿|', 3, '林小满阿|'],
  ['but does not grow', '林小满阿姨', '林小满阿姨好|', 3, '林小满阿姨|'],
])('limits typed text: %s', (_, before, typed, max, expected) => {
  const { text, caret } = limitTyping(before, typed.replace('|', ''), typed.indexOf('|'), max);
  expect(`${text.slice(0, caret)}|${text.slice(caret)}`).toBe(expected);
});
