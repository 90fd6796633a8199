import type { Json } from '../src/app/core/utils/json_value.ts';
import type { Resident } from './world.ts';

interface Scripted {
  /** Milliseconds before the answer. */
  delay?: number;
  /** Set by `hold`: the request waits for this. */
  released?: Promise<void>;
  /** Breaks the connection without handling the request. */
  loseRequest?: boolean;
  /** Handles the request, then breaks the connection instead of answering. */
  loseResponse?: boolean;
  /** Answers with this HTTP status, without handling the request. */
  status?: number;
  /** Answers with this envelope, such as { code: 500, msg: '…' }, without handling the request. */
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

/** What a socket does next: send a message (or any text), wait for a test or so many milliseconds, or break off. */
export type Step = Json | string | number | Promise<void> | typeof drop;

/** Lets tests script answers and read what the app has sent. It can't be reached over the network. */
export class Control {
  requests: LoggedRequest[] = [];
  frames: LoggedFrame[] = [];
  /** How the app closed its websockets. */
  closes: { path: string; code: number; reason: string }[] = [];
  /** Whether payments succeed at once, are refused, or stay unpaid until a test calls `settle` (shared/payments.ts). */
  payments: 'at once' | 'late' | 'refused' = 'at once';
  /** Whether 小屿 greets residents with a window of recommendations. Off in tests, which would have to close it first. */
  recommends = false;
  /** New odd jobs stay in review, where only their owners see them. */
  reviewsJobs = false;
  #scripts = new Map<string, Scripted[]>();
  #answers: Step[][] = [];

  /** Scripts the answer to the next request to `path`, or to the next websocket opened there. Calls queue up. */
  next(path: string, script: Scripted) {
    this.#scripts.set(path, [...(this.#scripts.get(path) ?? []), script]);
  }

  /** Like `next`, but the request waits until the test calls the returned function. */
  hold(path: string, script: Scripted = {}): () => void {
    let release = () => {};
    const released = new Promise<void>((resolve) => {
      release = resolve;
    });
    this.next(path, { ...script, released });
    return release;
  }

  take(path: string): Scripted | undefined {
    return this.#scripts.get(path)?.shift();
  }

  requestsTo(path: string): LoggedRequest[] {
    return this.requests.filter((request) => request.path === path);
  }

  /** Replaces the assistant's answer to the next question, typed or spoken. Without steps, it doesn't answer. */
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
