import { expect, test } from 'vitest';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { newMention, partsOf } from '@/app/modules/square/release/controllers/description';
import { Wording } from '@/app/modules/square/release/controllers/wording';
import { setHttpTransport } from '@/platform/http_transport';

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

test('after two improvements of a text, 恢复原文 brings back the words of the resident', async () => {
  const better = ['桂花开了，满园飘香', '金桂盛开，香飘十里'];
  setHttpTransport(async () => ({ status: 200, text: JSON.stringify({ code: 200, msg: better.shift() }) }));
  const text = new TextController('楼下桂花开了');
  const wording = new Wording(text);
  await wording.onAiOptimize();
  await wording.onAiOptimize();
  expect(text.text).toBe('金桂盛开，香飘十里');
  wording.restore();
  expect(text.text).toBe('楼下桂花开了');
});
