import { afterEach, beforeEach, expect, test } from 'vitest';
import { PetVoiceStreamClient } from '@/app/modules/pet_manager/services/pet_voice_stream_client';
import { drop, type Step } from '../../../server/control.ts';
import { eventually } from '../eventually.ts';
import { server, withServer, xiaoman } from '../stand_in.ts';
import { time } from '../time.ts';

withServer({ as: xiaoman });

const path = '/prod-api/frontend/ws/voice/stream';
let client: PetVoiceStreamClient;
let events: unknown[][];

/** A frame of 0.1 s of sound, whose first two bytes are its number. */
const frame = (number: number) => new Uint8Array(3200).fill(number % 256, 0, 1).fill(number >> 8, 1, 2);
const sent = () =>
  server.control
    .framesTo(path)
    .map((message) => (Buffer.isBuffer(message) ? message.readUInt16LE() : message.type));

beforeEach(() => {
  events = [];
  client = new PetVoiceStreamClient({
    conversationId: ' ',
    sessionId: '',
    userId: '1001',
    onRecognizedText: (text) => events.push(['heard', text]),
    onDone: ({ answer, cards }) => events.push(['done', answer, cards]),
    onError: (message) => events.push(['error', message]),
  });
});
afterEach(() => {
  client.cancel();
});

test('the last 30 s of sound wait for the server, followed by a single "stop"', async () => {
  for (let i = 1; i <= 301; i++) client.sendPcm(frame(i));
  client.finish();
  client.finish();
  await eventually(() => expect(events).toHaveLength(3));
  expect(sent()).toEqual(['config', ...Array.from({ length: 300 }, (_, i) => i + 2), 'stop']);
  expect(server.control.framesTo(path).at(-1)).toEqual({ type: 'stop', conversationId: 'default_user2' });
  expect(events[0]).toEqual(['heard', '附近有什么好吃的']);
  expect(events[2]).toEqual(['done', expect.stringContaining('牛肉面'), []]);
  await eventually(() => expect(server.control.closes).toEqual([{ path, code: 1000, reason: 'done' }]));
});

const emotion = {
  jsonrpc: '2.0',
  method: 'notifications/emotion_result',
  params: { recognized_text: '累', answer: '' },
};

test.each<[Step[], unknown[][], string]>([
  [
    [
      { type: 'text', text: '', recognized_text: '不算' },
      { type: 'text', text: null, recognized_text: '你' },
      { type: 'response', answer: '' },
      emotion,
    ],
    [
      ['heard', '你'],
      ['heard', '累'],
      ['done', '', []],
    ],
    'done',
  ],
  [
    [
      { type: 'error', code: 'ERR_ASR_INVALID' },
      { type: 'stream-end' },
      { type: 'ping' },
      'noise',
      { type: 'response', answer: '好' },
    ],
    [['done', '好', []]],
    'done',
  ],
  [
    [
      { type: 'error', msg: '听不清' },
      { type: 'response', answer: '晚了' },
    ],
    [['error', '听不清']],
    'error',
  ],
])('emits the right events for the frames %j', async (steps, expected, reason) => {
  server.control.nextAnswer(...steps);
  client.sendPcm(frame(1));
  client.finish();
  await eventually(() => expect(server.control.closes).toEqual([{ path, code: 1000, reason }]));
  expect(events).toEqual(expected);
  expect(sent()).toEqual(['config', 1, 'stop']);
});

test('after a lost connection, the client reconnects and sends "stop" again', async () => {
  time.stop();
  server.control.nextAnswer(drop);
  server.control.nextAnswer({ type: 'response', answer: '在' });
  client.sendPcm(frame(1));
  client.finish();
  await eventually(() => expect(server.control.closes).toHaveLength(1));
  await time.settle();
  await time.advance(1200);
  await eventually(() => expect(events).toEqual([['done', '在', []]]));
  expect(sent()).toEqual(['config', 1, 'stop', 'config', 'stop']);
});

test('fails a minute after "stop" without an answer, and does nothing after cancel', async () => {
  time.stop();
  server.control.nextAnswer();
  client.sendPcm(frame(1));
  client.finish();
  await eventually(() => expect(sent()).toContain('stop'));
  await time.advance(60_000);
  expect(events).toEqual([['error', '语音识别超时，请重试']]);
  client.cancel();
  client.sendPcm(frame(2));
  await client.connect();
  expect(events).toHaveLength(1);
  expect(sent()).toHaveLength(3);
});
