import { registerPlugin } from '@capacitor/core';
import { isNative } from './native';
import { randomUuid } from './random_uuid';

interface Named {
  /** Of one request or socket. */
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
  /** So much of the body. */
  sent: { bytes: number; total: number };
  /** So much of the reply is in its file. */
  saved: { size: number };
  /** The socket is open. */
  opened: object;
  frame: { text: string };
  /** Of a socket, or of a reply that goes into a file of that size. */
  ended: { hasFailed: boolean; size?: number };
}

/**
 * The plugin of the phone's shell. Servers answer it as they answer any app, while a web page needs their permission.
 * Files are named by their paths in `fileStore`.
 */
interface Plugin {
  /** Fails with a `ConnectionCode`. With `replyFile`, it answers once the reply begins, and without its text. */
  send(
    options: Target & {
      method: string;
      acts?: boolean;
      body?: string;
      bodyFile?: string;
      replyFile?: string;
    },
  ): Promise<Reply>;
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
  // A phone that has loaded the page anew goes on with what the earlier one asked for.
  internet.stopAll();
}

/** Answers the id of a new request or socket. */
export function listen(listeners: Listeners): string {
  const id = randomUuid();
  listening.set(id, listeners);
  return id;
}

export const isListening = (id: string) => listening.has(id);

/** Answers whether anybody was listening. */
export const stopListening = (id: string) => listening.delete(id);
