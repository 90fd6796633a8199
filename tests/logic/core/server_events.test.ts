import { expect, test } from 'vitest';
import { serverEvents } from '@/app/core/utils/server_events';

/** The text in chunks of that many bytes, as a network may cut it. */
const body = (text: string, size: number) =>
  new ReadableStream<Uint8Array>({
    start(controller) {
      const bytes = new TextEncoder().encode(text);
      for (let at = 0; at < bytes.length; at += size) controller.enqueue(bytes.subarray(at, at + size));
      controller.close();
    },
  });

test.each([
  ['with any line endings', 'data:{"a":"一"}\r\n\r\ndata: {"a":2}\r\rdata: {"a":3}\n\n', ['一', 2, 3]],
  ['whose object takes several lines', 'data: {"a":\ndata: 1}\n\n', [1]],
  ['between other fields and comments', ': {"a":0}\nevent: x\nid: 7\ndata: {"a":1}\nretry: 5\n\n\n', [1]],
  ['and skips data that is no object', 'data: [1]\n\ndata: oops\n\ndata:\n\ndata: {"a":2}\n\n', [2]],
  ['and skips an event that was cut off', 'data: {"a":1}\n\ndata: {"a":2}\n', [1]],
])('reads server-sent events %s', async (_, text, expected) => {
  for (const size of [1, 2, 1000]) {
    const found: unknown[] = [];
    for await (const { a } of serverEvents(body(text, size))) found.push(a);
    expect(found).toEqual(expected);
  }
});
