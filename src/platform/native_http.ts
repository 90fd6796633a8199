import { fileStore, writeInParts } from './file_store';
import type { HttpRequest, PendingRequest } from './http_transport';
import { type Events, internet, isListening, listen, type Reply, stopListening } from './internet_plugin';

const folder = 'internet';

function discard(path: string) {
  return fileStore.remove(path).catch(() => undefined);
}

/** Resolves when the files that are left over from the app's last run have been deleted. */
const cleared = discard(folder);

export function sendNatively(request: HttpRequest, onSent: () => void): PendingRequest {
  const id = listen({
    sent({ bytes, total }) {
      request.onSendProgress?.(bytes, total);
      if (bytes === total) onSent();
    },
  });
  const stop = () => {
    stopListening(id);
    internet.stop({ id });
  };
  const reply = exchange(id, request).finally(() => stopListening(id));
  return { reply: reply.then(({ status, text = '' }) => ({ status, text })), stop };
}

async function exchange(
  id: string,
  { method, url, headers, changesData, body }: HttpRequest,
): Promise<Reply> {
  // Older iPhones only accept addresses whose special characters are all percent-encoded.
  const target = { id, method, url: new URL(url).href, acts: changesData };
  if (!(body instanceof FormData)) return internet.send({ ...target, headers, body });
  const bodyFile = `${folder}/${id}`;
  try {
    const form = new Response(body);
    const type = form.headers.get('Content-Type') ?? '';
    try {
      await cleared;
      await writeInParts(fileStore, bodyFile, await form.blob());
    } catch {
      throw new Error('文件无法上传，请检查手机的存储空间');
    }
    if (!isListening(id)) throw new Error('called off');
    return await internet.send({ ...target, headers: { ...headers, 'Content-Type': type }, bodyFile });
  } finally {
    discard(bodyFile);
  }
}

/** Like `fetch`, but only for GET. The phone writes the reply to a file, from which this reads it while it grows. */
export async function fetchNatively(
  url: string,
  { headers = {}, signal }: RequestInit = {},
): Promise<Response> {
  await cleared;
  signal?.throwIfAborted();
  let size = 0;
  let end: Events['ended'] | undefined;
  let wake = () => {};
  const id = listen({
    saved(said) {
      size = said.size;
      wake();
    },
    ended(said) {
      end = said;
      size = said.size ?? 0;
      wake();
    },
  });
  const replyFile = `${folder}/${id}`;
  const leave = () => {
    signal?.removeEventListener('abort', leave);
    if (!stopListening(id)) return;
    if (!end) internet.stop({ id });
    end ??= { hasFailed: true };
    wake();
    discard(replyFile);
  };
  signal?.addEventListener('abort', leave);
  const reasonFor = (error: unknown) => (signal?.aborted ? signal.reason : error);

  async function* saved(): AsyncGenerator<Uint8Array> {
    try {
      for (let read = 0; !end || read < size; ) {
        if (read >= size) {
          await new Promise<void>((resolve) => {
            wake = resolve;
          });
          continue;
        }
        const address = (await fileStore.address(replyFile)) ?? '';
        const rest = await fetch(address, { headers: { Range: `bytes=${read}-` } });
        if (!rest.ok || !rest.body) throw new TypeError(`${url} is no longer on the phone`);
        const reader = rest.body.getReader();
        for (let part = await reader.read(); part.value; part = await reader.read()) {
          read += part.value.length;
          yield part.value;
        }
      }
      if (end.hasFailed) throw new TypeError(`${url} broke off`);
    } catch (error) {
      throw reasonFor(error);
    } finally {
      leave();
    }
  }

  try {
    const { status, ...reply } = await internet.send({
      id,
      method: 'GET',
      url: new URL(url, location.href).href,
      headers: Object.fromEntries(new Headers(headers)),
      replyFile,
    });
    const parts = saved();
    const body = new ReadableStream<Uint8Array>(
      {
        async pull(stream) {
          const { value } = await parts.next();
          if (value) stream.enqueue(value);
          else stream.close();
        },
        cancel: leave,
      },
      { highWaterMark: 0 },
    );
    const response = new Response(body, { status, headers: plain(reply.headers) });
    return Object.defineProperty(response, 'url', { value: reply.url });
  } catch (error) {
    leave();
    throw reasonFor(error);
  }
}

/** Leaves out headers that `Response` would throw on, such as those with Chinese file names. */
const plain = (headers: Record<string, string>) =>
  Object.fromEntries(Object.entries(headers).filter(([, value]) => /^[\x20-\xff]*$/.test(value)));
