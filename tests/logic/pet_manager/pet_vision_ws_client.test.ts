import { afterEach, beforeEach, expect, test } from 'vitest';
import { PetVisionWsClient } from '@/app/modules/pet_manager/services/pet_vision_ws_client';
import { drop, type Step } from '../../../server/control.ts';
import { eventually } from '../eventually.ts';
import { server, withServer, xiaoman } from '../stand_in.ts';
import { time } from '../time.ts';

withServer({ as: xiaoman });

const path = '/prod-api/camera/';
let client: PetVisionWsClient;

beforeEach(() => {
  client = new PetVisionWsClient('c');
});
afterEach(() => {
  client.close();
});

/** Asks about a picture. Resolves with the texts, emotions and outcome in the order in which they came. */
function ask(image = 'https://files.example/a.jpg') {
  const heard: string[] = [];
  return new Promise<string[]>((resolve) => {
    const end = (kind: string) => (text: string) => resolve([...heard, `${kind} ${text}`]);
    client.sendImage(image, '这是什么', {
      onChunk: (text) => heard.push(text),
      onEmotion: (emotion) => heard.push(`(${emotion})`),
      onDone: end('done'),
      onError: end('error'),
    });
  });
}

const piece = (content: string) => ({ type: 'stream', content });

test.each<[string, Step[], string[]]>([
  [
    'the end brings the whole text',
    [piece('一朵'), { type: 'end', answer: '一朵花' }],
    ['一朵', '一朵花', 'done 一朵花'],
  ],
  [
    'the end repeats the last words',
    [piece('一朵花'), { type: 'done', answer: '花' }],
    ['一朵花', 'done 一朵花'],
  ],
  [
    'the end brings the rest',
    [piece('一'), { type: 'stream_end', content: '朵花' }],
    ['一', '一朵花', 'done 一朵花'],
  ],
  [
    'a line break comes as a piece of its own',
    [piece('一'), piece('\n'), piece('二'), { type: 'end', answer: '一\n二' }],
    ['一', '一\n', '一\n二', 'done 一\n二'],
  ],
  [
    'the whole text lacks the outer line breaks',
    [piece('\n'), piece('一'), piece('\n'), { type: 'end', answer: '一' }],
    ['一', '一\n', 'done 一\n'],
  ],
  [
    'an empty response comes before the one with the answer',
    [{ type: 'response' }, { type: 'response', params: { emotion: ' happy ' }, response: { answer: '花' } }],
    ['(happy)', 'done 花'],
  ],
  [
    'the text comes without JSON around it',
    ['一朵', '花', { type: 'end' }],
    ['一朵', '一朵花', 'done 一朵花'],
  ],
  ['the connection breaks', [piece('一'), drop], ['一', 'error 图片识别连接已断开，请重试']],
])('an answer about a picture ends correctly when %s', async (_, steps, heard) => {
  server.control.nextAnswer(...steps);
  expect(await ask()).toEqual(heard);
  server.control.nextAnswer({ type: 'response', answer: '在' });
  expect(await ask()).toEqual(['done 在']);
});

test('a question fails after two minutes of silence, and its connection is closed', async () => {
  time.stop();
  server.control.nextAnswer(piece('一'));
  const first = ask('data:image/png;base64,QUJD');
  await eventually(() => expect(server.control.framesTo(path)).toMatchObject([{ image_base64: 'QUJD' }]));
  expect(await ask()).toEqual(['error 上一条图片识别仍在处理中']);
  await time.settle();
  await time.advance(120_000);
  expect((await first).at(-1)).toBe('error 图片识别超时，请重试');
  await eventually(() => expect(server.control.closes).toMatchObject([{ path }]));
});
