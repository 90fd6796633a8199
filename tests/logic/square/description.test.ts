import { expect, test } from 'vitest';
import { newMention, partsOf } from '@/app/modules/square/release/controllers/description';

test.each([
  ['前面#秋天 后面', ['前面', '#秋天', ' 后面']],
  ['a#b#c', ['a', '#b', '#c']],
  ['#@小满\n#', ['#', '@小满\n', '#']],
  [`#${'长'.repeat(19)}👨‍👩‍👧尾巴，接着说`, [`#${'长'.repeat(19)}👨‍👩‍👧`, '尾巴，接着说']],
])('finds the topics in %j', (text, expected) => {
  const parts = partsOf(text);
  expect(parts.map((part) => part.text)).toEqual(expected);
  expect(parts.every(({ type, text }) => type === (text.startsWith('#') ? 2 : 1))).toBe(true);
});

// "|" stands for the caret after the edit.
test.each([
  ['typed at the end of the text', '你好', '你好@|', 2],
  ['typed in the middle', '你好', '你@|好', 1],
  ['pasted with more text after it', 'a@b ', 'a@b 请@小满看看|', 5],
  ['there already, with text typed after it', 'a@b', 'a@bc|', undefined],
  ['there already, with the text after it deleted', 'a@b', 'a@|', undefined],
])('whether an "@" starts a new mention: %s', (_, before, edited, at) => {
  expect(newMention(before, edited.replace('|', ''), edited.indexOf('|'))).toBe(at);
});
