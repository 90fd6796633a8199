import { registerPlugin } from '@capacitor/core';
import type { FilePart } from './file_store';
import { isNative } from './native';
import { randomUuid } from './random_uuid';

interface Named {
  /** Identifies one request or socket. */
  id: string;
}

interface Target extends Named {
  url: string;
  headers: Record<string, string>;
}

export interface Reply {
  status: number;
  /** After redirects. */
  url: string;
  headers: Record<string, string>;
  text?: string;
}

export interface Events {
  /** Progress of sending the body. */
  sent: { bytes: number; total: number };
  /** How many bytes of the reply are in its `replyFile` so far. */
  saved: { size: number };
  /** The socket is open. */
  opened: object;
  frame: { text: string };
  /** The end of a socket, or of a reply that goes into a `replyFile`; `size` is that file's length. */
  ended: { hasFailed: boolean; size?: number };
}

/**
 * The native plugin, see `plugins/phone`. Unlike a web page, it can read any server's replies. Files are given by their
 * paths in `fileStore`.
 */
interface Plugin {
  /** Rejects with a `ConnectionCode` as `code`. With `replyFile`, it resolves when the reply begins, without `text`. */
  send(
    options: Target & {
      method: string;
      acts?: boolean;
      body?: string;
      bodyFile?: string;
      replyFile?: string;
    },
  ): Promise<Reply>;
  /** Appends a part of one file to another, without the page. */
  append(options: FilePart & { to: string }): Promise<void>;
  openSocket(options: Target): Promise<void>;
  sendFrame(options: Named & { text?: string; bytes?: string }): Promise<void>;
  stop(options: Named & { reason?: string }): Promise<void>;
  stopAll(): Promise<void>;
  addListener<Event extends keyof Events>(
    event: Event,
    listener: (said: Named & Events[Event]) => void,
  ): Promise<unknown>;
}

export const internet = registerPlugin<Plugin>('Internet');

type Listeners = { [Event in keyof Events]?: (said: Events[Event]) => void };
const listening = new Map<string, Listeners>();

if (isNative()) {
  for (const event of ['sent', 'saved', 'opened', 'frame', 'ended'] as const)
    internet.addListener(event, (said) => listening.get(said.id)?.[event]?.(said as never));
  // After a reload of the page, the phone would go on with the previous page's requests.
  internet.stopAll();
}

/** Registers the listeners of a new request or socket and returns its id. */
export function listen(listeners: Listeners): string {
  const id = randomUuid();
  listening.set(id, listeners);
  return id;
}

export const isListening = (id: string) => listening.has(id);

/** Returns false if it had stopped already. */
export const stopListening = (id: string) => listening.delete(id);
