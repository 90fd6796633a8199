import { chunksOf } from './chunks_of';
import { type FilePart, fileStore, writeInParts } from './file_store';
import type { HttpRequest, OutsideResponse, PendingRequest } from './http_transport';
import { type Events, internet, isListening, listen, type Reply, stopListening } from './internet_plugin';
import { randomUuid } from './random_uuid';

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

/** The body that sends a form, with its Content-Type. WebKit 2.50 can't read files back from `new Response(form)`. */
function encode(form: FormData): Blob {
  const boundary = randomUuid();
  const quote = (name: string) => `"${name.replace(/["\r\n]/g, (sign) => encodeURIComponent(sign))}"`;
  const parts = [...form].flatMap(([name, value]) => [
    `--${boundary}\r\nContent-Disposition: form-data; name=${quote(name)}`,
    typeof value === 'string'
      ? ''
      : `; filename=${quote(value.name)}\r\nContent-Type: ${value.type || 'application/octet-stream'}`,
    '\r\n\r\n',
    value,
    '\r\n',
  ]);
  return new Blob([...parts, `--${boundary}--\r\n`], { type: `multipart/form-data; boundary=${boundary}` });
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
    const form = encode(body);
    try {
      await cleared;
      await writeInParts(fileStore, bodyFile, form);
    } catch {
      throw new Error('文件无法上传，请检查手机的存储空间');
    }
    if (!isListening(id)) throw new Error('called off');
    return await internet.send({ ...target, headers: { ...headers, 'Content-Type': form.type }, bodyFile });
  } finally {
    discard(bodyFile);
  }
}

/** A reply that the phone writes to a file. It can be read while it grows. */
class SavedReply {
  readonly id = listen({
    saved: ({ size }) => this.#grow(size),
    ended: (end) => {
      this.#end = end;
      this.#grow(end.size ?? 0);
    },
  });
  readonly file = `${folder}/${this.id}`;
  #size = 0;
  #end?: Events['ended'];
  #wake = () => {};

  constructor(private readonly url: string) {}

  async *chunks() {
    for (let read = 0; await this.#isLongerThan(read); ) {
      const address = (await fileStore.address(this.file)) ?? '';
      const rest = await fetch(address, { headers: { Range: `bytes=${read}-` } });
      if (!rest.ok || !rest.body) throw new TypeError(`${this.url} is no longer on the phone`);
      for await (const chunk of chunksOf(rest.body)) {
        read += chunk.length;
        yield chunk;
      }
    }
  }

  /** The file in parts, as it grows. Leaving the loop ends the transfer. */
  async *parts(): AsyncGenerator<FilePart> {
    try {
      for (let from = 0; await this.#isLongerThan(from); ) {
        const length = Math.min(this.#size - from, 1024 * 1024);
        yield { file: this.file, from, length };
        from += length;
      }
    } finally {
      this.close();
    }
  }

  /** Stops the request if it is still running, and deletes the file. */
  close() {
    if (!stopListening(this.id)) return;
    if (!this.#end) {
      internet.stop({ id: this.id });
      this.#end = { hasFailed: true };
    }
    this.#wake();
    discard(this.file);
  }

  #grow(size: number) {
    this.#size = size;
    this.#wake();
  }

  /** Waits for more than the first `read` bytes. Resolves with false if they are the whole reply. */
  async #isLongerThan(read: number) {
    while (this.#size <= read && !this.#end)
      await new Promise<void>((resolve) => {
        this.#wake = resolve;
      });
    if (this.#size <= read && this.#end?.hasFailed) throw new TypeError(`${this.url} broke off`);
    return this.#size > read;
  }
}

/** Like `fetch`, but only for GET. */
export async function fetchNatively(
  url: string,
  { headers = {}, signal }: RequestInit = {},
): Promise<OutsideResponse> {
  await cleared;
  signal?.throwIfAborted();
  const saved = new SavedReply(url);
  const close = () => {
    signal?.removeEventListener('abort', close);
    saved.close();
  };
  signal?.addEventListener('abort', close);
  const fail = (error: unknown) => {
    close();
    throw signal?.aborted ? signal.reason : error;
  };

  const chunks = saved.chunks();
  const body = new ReadableStream<Uint8Array>(
    {
      async pull(stream) {
        const { value } = await chunks.next().catch(fail);
        if (value) return stream.enqueue(value);
        close();
        stream.close();
      },
      cancel: close,
    },
    { highWaterMark: 0 },
  );
  try {
    const { status, ...reply } = await internet.send({
      id: saved.id,
      method: 'GET',
      url: new URL(url, location.href).href,
      headers: Object.fromEntries(new Headers(headers)),
      replyFile: saved.file,
    });
    const response = new Response(body, { status, headers: plain(reply.headers) });
    return Object.defineProperties(response, {
      url: { value: reply.url },
      savedParts: { value: () => saved.parts() },
    });
  } catch (error) {
    return fail(error);
  }
}

/** Leaves out headers that `Response` would throw on, such as those with Chinese file names. */
const plain = (headers: Record<string, string>) =>
  Object.fromEntries(Object.entries(headers).filter(([, value]) => /^[\x20-\xff]*$/.test(value)));
