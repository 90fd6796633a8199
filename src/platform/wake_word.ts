import { settings } from '@/settings';
import { onForegroundChange } from './app_lifecycle';
import { microphone, type Recording } from './microphone';
import { permissions } from './permissions';
import { simulated } from './simulated';

export const wakePhrase = '小屿 小屿';

export class WakeWordFailure extends Error {
  /** `isFinal`: trying again changes nothing. */
  constructor(
    message: string,
    readonly isFinal = false,
  ) {
    super(message);
  }
}

/** Listens for `wakePhrase`, without a server. */
export interface WakeWord {
  /** Whether this build has the speech model. */
  readonly isSupplied: boolean;
  /**
   * Resolves when it has begun to listen, which it does until the phrase is heard or `stop` is called. Rejects if it
   * can't begin. If it fails later, it closes the microphone and calls `onFailure`. The failure isn't final if the phone
   * has only cut the microphone off.
   */
  listen(onWake: () => void, onFailure: (failure: WakeWordFailure) => void): Promise<void>;
  /** Stops listening and closes the microphone. */
  stop(): Promise<void>;
}

const sampleRate = 16_000;
/** The speech model doesn't know the name 小屿 and writes words that sound the same, such as "小雨" or "小 语". */
const soundsAlike = /小\s*[屿雨语宇羽玉鱼]\s*小\s*[屿雨语宇羽玉鱼]/;

/** Messages from the recogniser's worker, which answers some requests with undefined. */
type Message =
  | undefined
  | { event: 'load'; result: boolean }
  | { event: 'result' | 'partialresult'; recognizerId: string; result: { text?: string; partial?: string } }
  | { event: 'error'; recognizerId?: string };

/** Recognises the phrase on the phone, in a worker. */
class Recogniser implements WakeWord {
  readonly isSupplied = settings.wakeWordModel !== '';
  #worker?: Worker;
  #loaded?: Promise<Worker>;
  #recording?: Recording;
  #recognizerId = '';
  #attempt = 0;
  /** Undefined until the phone was asked for its microphone. */
  #isRefused?: boolean;
  /** Set once this phone has proved too slow. */
  #tooSlow?: WakeWordFailure;

  constructor() {
    // The speech model takes 300 MB, and of the apps in the background, phones end the largest first.
    onForegroundChange((isInForeground) => isInForeground || this.#drop());
  }

  async listen(onWake: () => void, onFailure: (failure: WakeWordFailure) => void) {
    if (!this.isSupplied) throw new WakeWordFailure('语音唤醒尚未开启', true);
    if (this.#tooSlow) throw this.#tooSlow;
    const attempt = ++this.#attempt;
    // On Androids, each request switches a Bluetooth headset to phone calls for a moment. Only the first is worth that:
    // it also makes the web view list the phone's own microphone, which `microphone.open` then takes.
    const ask = this.#isRefused === undefined ? permissions.request : permissions.check;
    this.#isRefused = (await ask('microphone')) !== 'granted';
    if (this.#isRefused) throw new WakeWordFailure('缺少麦克风权限，请授权后使用语音唤醒', true);
    this.#loaded ??= this.#load();
    const worker = await this.#loaded;
    if (attempt !== this.#attempt) return;
    const end = (tell: () => void) => {
      if (attempt !== this.#attempt) return;
      this.stop();
      tell();
    };
    const fail = (failure = new WakeWordFailure('语音唤醒恢复失败', true)) => {
      this.#drop();
      end(() => onFailure(failure));
    };
    /** Frames that haven't been recognised yet. */
    let waiting = 0;
    worker.onerror = () => fail();
    worker.onmessage = ({ data }: MessageEvent<Message>) => {
      // On a slow phone, earlier recognisers may still answer.
      if (!data || data.event === 'load' || data.recognizerId !== `${this.#attempt}`) return;
      waiting--;
      if (data.event === 'error') fail();
      else if (soundsAlike.test(data.result.text ?? data.result.partial ?? '')) end(onWake);
    };
    // Each attempt has its own recogniser, because they remember what they have heard.
    worker.postMessage({ action: 'remove', recognizerId: this.#recognizerId });
    const recognizerId = `${attempt}`;
    this.#recognizerId = recognizerId;
    worker.postMessage({ action: 'create', recognizerId, sampleRate });
    const hear = (frame: Uint8Array<ArrayBuffer>) => {
      // Ten seconds behind, it won't catch up any more: 小屿 would wake minutes after the call.
      if (++waiting > 100) {
        this.#tooSlow = new WakeWordFailure('语音唤醒不可用', true);
        return fail(this.#tooSlow);
      }
      const samples = Float32Array.from(new Int16Array(frame.buffer, frame.byteOffset, frame.byteLength / 2));
      worker.postMessage({ action: 'audioChunk', recognizerId, data: samples, sampleRate });
    };
    const onLost = () => end(() => onFailure(new WakeWordFailure('语音唤醒恢复失败')));
    const recording = await microphone.open(hear, { onLost });
    if (attempt === this.#attempt) this.#recording = recording;
    else await recording.stop();
  }

  async stop() {
    this.#attempt++;
    const recording = this.#recording;
    this.#recording = undefined;
    await recording?.stop();
  }

  /** Ends the worker, even while it loads. The next `listen` starts a new one. */
  #drop() {
    this.#worker?.terminate();
    this.#loaded = undefined;
  }

  #load(): Promise<Worker> {
    const worker = new Worker('wake_word_worker.js');
    this.#worker = worker;
    return new Promise((resolve, reject) => {
      const fail = () => {
        this.#drop();
        reject(new WakeWordFailure('语音唤醒模型加载失败', true));
      };
      worker.onerror = fail;
      worker.onmessage = ({ data }: MessageEvent<Message>) => {
        if (!data) return;
        if (data.event !== 'load' || !data.result) return fail();
        resolve(worker);
      };
      worker.postMessage({ action: 'load', modelUrl: settings.wakeWordModel });
    });
  }
}

export const wakeWord: WakeWord = simulated.wakeWord ?? new Recogniser();
