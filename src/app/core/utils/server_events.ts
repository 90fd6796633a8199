import { isMap, type Json } from './json_value';
import { readJson } from './readers';

/** The JSON objects among the events of a "text/event-stream", until the server ends it. Anything else is left out. */
export async function* serverEvents(body: ReadableStream<Uint8Array>): AsyncGenerator<Json> {
  const reader = body.getReader();
  const decoder = new TextDecoder('utf-8', { fatal: true });
  let rest = '';
  let data: string[] = [];
  try {
    for (let isOver = false; !isOver; ) {
      const { done, value } = await reader.read();
      isOver = done;
      rest += decoder.decode(value, { stream: !done });
      // A CR at the end may be the first half of a CRLF.
      const lines = rest.split(done ? /\r\n|\n|\r/ : /\r\n|\n|\r(?!$)/);
      rest = lines.pop() ?? '';
      for (const line of lines) {
        if (line.startsWith('data:')) data.push(line.slice(5));
        if (line !== '' || data.length === 0) continue;
        const event = readJson(data.join('\n'));
        data = [];
        if (isMap(event)) yield event;
      }
    }
  } finally {
    reader.cancel().catch(() => undefined);
  }
}
