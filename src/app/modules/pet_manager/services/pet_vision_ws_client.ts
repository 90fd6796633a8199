import { services } from '@/app/core/services';
import { failureText } from '@/app/core/utils/failure';
import { isMap, type Json } from '@/app/core/utils/json_value';
import { textRule } from '@/app/core/utils/readers';
import { TokenService } from '@/app/data/services/token_service';
import { clock } from '@/platform/clock';
import { PetManagerApi } from '../data/pet_manager_api';
import { PetSocketConnection } from './pet_socket_connection';

export interface PetVisionCallbacks {
  /** The whole text so far. */
  onChunk: (text: string) => void;
  onDone: (text: string) => void;
  /** The mood that 小屿 is to show. */
  onEmotion: (emotion: string) => void;
  onError: (message: string) => void;
}

interface Question extends PetVisionCallbacks {
  streamed: string;
  cancelTimeout?: () => void;
}

/** Milliseconds of silence after which a question has failed. */
const longestSilence = 120_000;

const filled = textRule({ pick: 'filled' });
const analysis = filled('content', 'analysis');
/** Line breaks can come as pieces of their own. */
const blank = textRule()('content', 'analysis');
const emotion = filled('emotion');
const inner = ({ response }: Json) => (isMap(response) ? response : {});
const pieceOf = (message: Json) => analysis(message) || analysis(inner(message));
const finalOf = (message: Json) =>
  filled('answer')(message) || pieceOf(message) || filled('answer')(inner(message));

/** Sends questions about pictures, one at a time, and streams the answers. */
export class PetVisionWsClient {
  readonly #conversationId: string;
  readonly #connection: PetSocketConnection;
  #question?: Question;

  constructor(conversationId: string) {
    this.#conversationId = conversationId.trim() || 'default_user';
    this.#connection = new PetSocketConnection({
      isAssistant: true,
      address: PetManagerApi.visionWs,
      query: (token) => ({ token, conversationId: this.#conversationId }),
      onReady: () => {},
      onFrame: (frame, message) => this.#receive(frame, message),
      onLost: () => {
        const wasAwaited = this.#question !== undefined;
        this.#fail('图片识别连接已断开，请重试');
        return wasAwaited;
      },
      onSignedOut: () => this.#fail('登录状态已失效'),
    });
  }

  /** Connects ahead of a question. Never fails. */
  connect() {
    return this.#connection.prepare();
  }

  /** `image` is an address, or data. Exactly one of `onDone` and `onError` follows, unless `close` comes first. */
  async sendImage(image: string, text: string, callbacks: PetVisionCallbacks) {
    if (this.#question) return callbacks.onError('上一条图片识别仍在处理中');
    const question: Question = { ...callbacks, streamed: '' };
    this.#question = question;
    this.#awaitProgress(question);
    try {
      await this.#connection.connect();
    } catch (error) {
      if (this.#question !== question) return;
      this.#connection.close();
      this.#fail(failureText(error) || '图片分析连接失败');
      return;
    }
    if (this.#question !== question) return;
    this.#connection.sendJson({
      request_id: `req_${clock.now()}_${Math.floor(Math.random() * 9999)}`,
      token: `Bearer ${services.maybe(TokenService)?.token ?? ''}`,
      conversationId: this.#conversationId,
      user_answer: text,
      ...(image.startsWith('data:')
        ? { image_base64: image.slice(image.indexOf(',') + 1) }
        : { image_url: image }),
    });
  }

  /** Drops an open question without a word to its callbacks. */
  close() {
    this.#question?.cancelTimeout?.();
    this.#question = undefined;
    this.#connection.close();
  }

  #receive(frame: string, message?: Json) {
    const question = this.#question;
    if (!question || !frame) return;
    this.#awaitProgress(question);
    if (!message) return this.#add(question, frame);
    const params = isMap(message.params) ? message.params : {};
    const mood = emotion(message) || emotion(params) || emotion(inner(message));
    if (mood) question.onEmotion(mood.trim());
    const type = String(message.type ?? '');
    if (['stream_end', 'end', 'done'].includes(type)) this.#endStream(question, finalOf(message));
    else if (type !== 'response') this.#add(question, pieceOf(message) || blank(message));
    else if (finalOf(message)) {
      // The server answers one question a connection.
      this.#connection.close('done');
      this.#finish(question, finalOf(message));
    }
  }

  #add(question: Question, piece: string) {
    if (!piece) return;
    question.streamed = (question.streamed + piece).trimStart();
    if (question.streamed) question.onChunk(question.streamed);
  }

  /** The end may bring the whole text, the rest of it, or nothing. The whole text may lack its outer line breaks. */
  #endStream(question: Question, final: string) {
    const { streamed } = question;
    const whole = final.trimStart();
    if (streamed === '') question.streamed = final;
    else if (whole.startsWith(streamed)) this.#add(question, whole.slice(streamed.length));
    else if (!streamed.trimEnd().endsWith(whole.trimEnd())) this.#add(question, final);
    this.#finish(question, question.streamed);
  }

  #finish(question: Question, text: string) {
    question.cancelTimeout?.();
    this.#question = undefined;
    question.onDone(text);
  }

  #fail(message: string) {
    const question = this.#question;
    if (!question) return;
    question.cancelTimeout?.();
    this.#question = undefined;
    question.onError(message);
  }

  /**
   * Restarts the time limit. When it runs out, the connection is closed too, so that a late answer isn't taken for that
   * to the next question.
   */
  #awaitProgress(question: Question) {
    question.cancelTimeout?.();
    question.cancelTimeout = clock.after(longestSilence, () => {
      this.#connection.close();
      this.#fail('图片识别超时，请重试');
    });
  }
}
