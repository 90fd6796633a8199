import { settings } from '@/settings';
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

/** Hears its name, without any server. */
export interface WakeWord {
  /** This build has what it takes. */
  readonly isSupplied: boolean;
  /**
   * Listens until the name has been said or `stop` is called. Fails with a `WakeWordFailure`; what fails after the start
   * has let go of the microphone when `onFailure` hears of it.
   */
  listen(onWake: () => void, onFailure: () => void): Promise<void>;
  /** Lets go of the microphone. */
  stop(): Promise<void>;
}

const sampleRate = 16_000;
const recognizerId = 'wake';
/** The model writes the name as words that it knows and that sound the same. */
const soundsAlike = /小[屿雨语宇羽玉鱼]\s*小[屿雨语宇羽玉鱼]/;

/** Some of what is asked of the recogniser, it answers with nothing. */
type Message =
  | undefined
  | { event: 'load'; result: boolean }
  | { event: 'result' | 'partialresult'; result: { text?: string; partial?: string } }
  | { event: 'error' };

/** The recogniser works in a thread of its own, on the phone. */
class Recogniser implements WakeWord {
  readonly isSupplied = settings.wakeWordModel !== '';
  #worker?: Promise<Worker>;
  #recording?: Recording;
  #attempt = 0;
  #isRefused = false;

  async listen(onWake: () => void, onFailure: () => void) {
    if (!this.isSupplied) throw new WakeWordFailure('语音唤醒尚未开启', true);
    const attempt = ++this.#attempt;
    // Asked once; after a refusal only the phone's settings can change it.
    const ask = this.#isRefused ? permissions.check : permissions.request;
    this.#isRefused = (await ask('microphone')) !== 'granted';
    if (this.#isRefused) throw new WakeWordFailure('缺少麦克风权限，请授权后使用语音唤醒', true);
    this.#worker ??= this.#load();
    const worker = await this.#worker;
    if (attempt !== this.#attempt) return;
    const end = (tell: () => void) => {
      if (attempt !== this.#attempt) return;
      this.stop();
      tell();
    };
    const fail = () => {
      this.#drop(worker);
      end(onFailure);
    };
    worker.onerror = fail;
    worker.onmessage = ({ data }: MessageEvent<Message>) => {
      if (data?.event === 'error') fail();
      else if (data?.event === 'result' || data?.event === 'partialresult')
        if (soundsAlike.test(data.result.text ?? data.result.partial ?? '')) end(onWake);
    };
    const recording = await microphone.open((frame) => {
      const samples = Float32Array.from(new Int16Array(frame.buffer, frame.byteOffset, frame.byteLength / 2));
      worker.postMessage({ action: 'audioChunk', recognizerId, data: samples, sampleRate });
    });
    if (attempt === this.#attempt) this.#recording = recording;
    else await recording.stop();
  }

  async stop() {
    this.#attempt++;
    const recording = this.#recording;
    this.#recording = undefined;
    await recording?.stop();
  }

  /** The next attempt begins with a new one. */
  #drop(worker: Worker) {
    worker.terminate();
    this.#worker = undefined;
  }

  #load(): Promise<Worker> {
    const worker = new Worker('wake_word_worker.js');
    return new Promise((resolve, reject) => {
      const fail = () => {
        this.#drop(worker);
        reject(new WakeWordFailure('语音唤醒模型加载失败', true));
      };
      worker.onerror = fail;
      worker.onmessage = ({ data }: MessageEvent<Message>) => {
        if (!data) return;
        if (data.event !== 'load' || !data.result) return fail();
        worker.postMessage({ action: 'create', recognizerId, sampleRate });
        resolve(worker);
      };
      worker.postMessage({ action: 'load', modelUrl: settings.wakeWordModel });
    });
  }
}

export const wakeWord: WakeWord = simulated.wakeWord ?? new Recogniser();
