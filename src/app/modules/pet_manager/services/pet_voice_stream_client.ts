import { isMap, type Json } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { clock } from '@/platform/clock';
import { PetAiStreamResult } from '../data/pet_assistant_models';
import { PetManagerApi } from '../data/pet_manager_api';
import { SocketRoutes } from '../widgets/socket_routes';
import { PetSocketConnection } from './pet_socket_connection';

interface Options {
  conversationId: string;
  sessionId: string;
  userId: string;
  /** What was understood so far; may come several times. */
  onRecognizedText: (text: string) => void;
  /** At most one of `onDone` and `onError` comes, and nothing after it. */
  onDone: (result: PetAiStreamResult) => void;
  onError: (message: string) => void;
}

/** 30 s of speech in frames of 100 ms. */
const mostPending = 300;

const recognized = textRule();
const errorText = textRule({ pick: 'filled', fallback: '语音处理失败' });

/** Sends one spoken question while the resident is still speaking. Each recording needs a new client. */
export class PetVoiceStreamClient {
  readonly #options: Options;
  readonly #conversationId: string;
  readonly #connection: PetSocketConnection;
  /** Recorded before the server was ready to listen, oldest first. */
  #pending: Uint8Array<ArrayBuffer>[] = [];
  #isFinishing = false;
  #isStopSent = false;
  #isDone = false;
  #cancelLimit?: () => void;

  constructor(options: Options) {
    this.#options = options;
    const sessionId = options.sessionId.trim() || 'default_user2';
    this.#conversationId = options.conversationId.trim() || sessionId;
    const ids = { session_id: sessionId, conversationId: this.#conversationId };
    this.#connection = new PetSocketConnection({
      isAssistant: true,
      address: PetManagerApi.aiTextWs,
      query: (token) => ({ ...ids, token }),
      config: {
        sample_rate: 16000,
        silence_threshold: 500,
        silence_timeout: 30,
        ...ids,
        user_id: options.userId.trim() ? options.userId : 'anonymous',
      },
      onReady: () => this.#sendPending(),
      onFrame: (_, message) => message && this.#receive(message),
      onLost: () => {
        this.#isStopSent = false;
        return true;
      },
      onSignedOut: () => this.#fail('登录状态已失效'),
    });
  }

  /** Never fails: while the question is open, a lost or refused connection is tried again. */
  async connect() {
    if (!this.#isDone) await this.#connection.connect().catch(() => undefined);
  }

  /** One frame of the microphone: 16 kHz, 16 bits, mono. */
  sendPcm(frame: Uint8Array<ArrayBuffer>) {
    if (this.#isDone || frame.length === 0) return;
    if (this.#connection.isReady) return this.#connection.send(frame);
    if (this.#pending.length >= mostPending) this.#pending.shift();
    this.#pending.push(frame);
    if (this.#connection.isIdle) this.connect();
  }

  /** The resident has stopped speaking; the answer may take a minute. */
  finish() {
    if (this.#isDone) return;
    this.#isFinishing = true;
    this.#cancelLimit?.();
    this.#cancelLimit = clock.after(60_000, () => this.#fail('语音识别超时，请重试', 'close'));
    if (this.#connection.isReady) this.#sendStop();
    else this.connect();
  }

  /** Gives the question up; no callback follows. */
  cancel() {
    this.#end('cancel');
  }

  #sendPending() {
    for (const frame of this.#pending.splice(0)) this.#connection.send(frame);
    if (this.#isFinishing) this.#sendStop();
  }

  #sendStop() {
    if (this.#isStopSent) return;
    this.#isStopSent = true;
    this.#connection.sendJson({ type: 'stop', conversationId: this.#conversationId });
  }

  #receive(message: Json) {
    if (message.type === 'text') this.#hear(recognized('text', 'recognized_text')(message));
    else if (message.type === 'response') {
      SocketRoutes.socketRoutes(message.navigation);
      this.#hear(recognized('recognized_text')(message));
      if (recognized('answer')(message)) this.#finishWith(message);
    } else if ('jsonrpc' in message && message.method === 'notifications/emotion_result') {
      if (!isMap(message.params)) return;
      this.#hear(recognized('recognized_text')(message.params));
      this.#finishWith(message.params);
    } else if (message.type === 'error' && String(message.code) !== 'ERR_ASR_INVALID')
      this.#fail(errorText('message', 'msg')(message));
  }

  #hear(text: string) {
    if (text && !this.#isDone) this.#options.onRecognizedText(text);
  }

  #finishWith(fields: Json) {
    if (this.#end('done')) this.#options.onDone({ ...PetAiStreamResult.fromJson(fields), cards: [] });
  }

  #fail(message: string, reason = 'error') {
    if (this.#end(reason)) this.#options.onError(message);
  }

  /** Returns false when the question had ended before. */
  #end(reason: string): boolean {
    if (this.#isDone) return false;
    this.#isDone = true;
    this.#pending = [];
    this.#cancelLimit?.();
    this.#connection.close(reason);
    return true;
  }
}
