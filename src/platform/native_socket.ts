import { toBase64 } from './base64';
import { internet, listen, stopListening } from './internet_plugin';

/** The part of `WebSocket` that the app uses, but with request headers, which browsers don't allow. */
export class NativeSocket {
  onopen?: (event: unknown) => void;
  onmessage?: (event: { data: unknown }) => void;
  onclose?: (event: { wasClean: boolean }) => void;
  readonly #id = listen({
    opened: () => this.onopen?.({}),
    frame: ({ text }) => this.onmessage?.({ data: text }),
    ended: ({ hasFailed }) => this.#end(!hasFailed),
  });

  constructor(url: string, headers: Record<string, string>) {
    internet.openSocket({ id: this.#id, url, headers }).catch(() => this.#end(false));
  }

  #end(wasClean: boolean) {
    if (stopListening(this.#id)) this.onclose?.({ wasClean });
  }

  send(frame: string | Uint8Array) {
    internet.sendFrame({
      id: this.#id,
      ...(typeof frame === 'string' ? { text: frame } : { bytes: toBase64(frame) }),
    });
  }

  close(_code: number, reason: string) {
    internet.stop({ id: this.#id, reason });
  }
}
