import type { Json } from '../src/app/core/utils/json_value.ts';
import type { Resident } from './world.ts';

interface Scripted {
  /** Milliseconds before the answer. */
  delay?: number;
  /** What a request waits for before it is answered. */
  after?: Promise<unknown>;
  /** Breaks the connection without an answer. */
  drop?: boolean;
  /** Does what was asked and breaks the connection in place of the answer. */
  lose?: boolean;
  /** An HTTP status other than 200. */
  status?: number;
  /** Fields of the envelope in place of the real answer, as { code: 500, msg: '…' }. */
  envelope?: Json;
}

export interface LoggedRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  body: Json;
  headers: Record<string, unknown>;
}

/** A frame that the app sent over a websocket: decoded JSON, or the bytes of its sound. */
export interface LoggedFrame {
  path: string;
  resident: Resident;
  message: Json | Buffer;
}

/** Breaks the connection off. */
export const drop = Symbol('drop');

/** What a socket does next: send a message (or any text), wait so many milliseconds, or break off. */
export type Step = Json | string | number | typeof drop;

/** What tests do with the server besides using it. It only exists inside the process that started the server. */
export class Control {
  requests: LoggedRequest[] = [];
  frames: LoggedFrame[] = [];
  /** How the app closed its websockets. */
  closes: { path: string; code: number; reason: string }[] = [];
  /** What comes of payments. Late ones wait until somebody calls `settle` (shared/payments.ts). */
  payments: 'at once' | 'late' | 'refused' = 'at once';
  /** Whether the assistant greets arriving residents with recommendations: a window that flows would have to close first. */
  recommends = false;
  /** New odd jobs stay in review, where only their owners see them. */
  reviewsJobs = false;
  #scripts = new Map<string, Scripted[]>();
  #answers: Step[][] = [];

  /** How the next request to a path, or the next opening of a websocket, is answered; several calls queue up. */
  next(path: string, script: Scripted) {
    this.#scripts.set(path, [...(this.#scripts.get(path) ?? []), script]);
  }

  take(path: string): Scripted | undefined {
    return this.#scripts.get(path)?.shift();
  }

  to(path: string): LoggedRequest[] {
    return this.requests.filter((request) => request.path === path);
  }

  /** What the assistant does about the next question, typed or spoken. Without steps it stays silent. */
  nextAnswer(...steps: Step[]) {
    this.#answers.push(steps);
  }

  takeAnswer(): Step[] | undefined {
    return this.#answers.shift();
  }

  framesTo(path: string): (Json | Buffer)[] {
    return this.frames.filter((frame) => frame.path === path).map(({ message }) => message);
  }
}
