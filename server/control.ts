import type { Json } from '../src/app/core/utils/json_value.ts';

interface Scripted {
  /** Milliseconds before the answer. */
  delay?: number;
  /** Breaks the connection without an answer. */
  drop?: boolean;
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

/** What tests do with the server besides using it. It only exists inside the process that started the server. */
export class Control {
  requests: LoggedRequest[] = [];
  #scripts = new Map<string, Scripted[]>();

  /** How the next request to a path is answered; several calls queue up. */
  next(path: string, script: Scripted) {
    this.#scripts.set(path, [...(this.#scripts.get(path) ?? []), script]);
  }

  take(path: string): Scripted | undefined {
    return this.#scripts.get(path)?.shift();
  }

  to(path: string): LoggedRequest[] {
    return this.requests.filter((request) => request.path === path);
  }
}
