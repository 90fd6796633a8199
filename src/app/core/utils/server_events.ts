import { chunksOf } from '@/platform/chunks_of';
import { isMap, type Json } from './json_value';
import { readJson } from './readers';

/** The JSON objects among the events of a "text/event-stream", until the server ends it. Anything else is left out. */
export async function* serverEvents(body: ReadableStream<Uint8Array>): AsyncGenerator<Json> {
  let data: string[] = [];
  for await (const line of linesOf(body)) {
    if (line.startsWith('data:')) data.push(line.slice(5));
    // An empty line ends the event.
    if (line !== '' || data.length === 0) continue;
    const event = readJson(data.join('\n'));
    data = [];
    if (isMap(event)) yield event;
  }
}

/** All lines but the last one, which isn't complete without a line break. */
async function* linesOf(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  const decoder = new TextDecoder('utf-8', { fatal: true });
  let rest = '';
  for await (const chunk of chunksOf(body)) {
    rest += decoder.decode(chunk, { stream: true });
    // A CR at the end may be the first half of a CRLF.
    const lines = rest.split(/\r\n|\n|\r(?!$)/);
    rest = lines.pop() ?? '';
    yield* lines;
  }
  yield* (rest + decoder.decode()).split(/\r\n|\n|\r/).slice(0, -1);
}
