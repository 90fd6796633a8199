import { clock, wait } from './clock';
import { isNative } from './native';

/** The phone's text-to-speech. */
export interface Speech {
  /** Whether the phone has a Chinese voice. */
  isAvailable(): Promise<boolean>;
  /** Resolves when the text has been spoken, or after `stop`. */
  speak(text: string): Promise<void>;
  stop(): Promise<void>;
}

const isChinese = (language: string) => /^(zh|cmn)\b/i.test(language);

/** The list of voices is empty until the browser has fetched it. */
function readVoices(): Promise<SpeechSynthesisVoice[]> {
  const { speechSynthesis: engine } = window;
  return new Promise((resolve) => {
    if (engine.getVoices().length) return resolve(engine.getVoices());
    const answer = () => {
      engine.removeEventListener('voiceschanged', answer);
      cancel();
      resolve(engine.getVoices());
    };
    engine.addEventListener('voiceschanged', answer);
    const cancel = clock.after(1000, answer);
  });
}

const web: Speech = {
  isAvailable: async () =>
    'speechSynthesis' in window && (await readVoices()).some((voice) => isChinese(voice.lang)),

  async speak(text) {
    const words = new SpeechSynthesisUtterance(text);
    words.lang = 'zh-CN';
    words.voice = (await readVoices()).find((voice) => isChinese(voice.lang)) ?? null;
    await new Promise<void>((resolve, reject) => {
      words.onend = () => resolve();
      words.onerror = ({ error }) =>
        error === 'canceled' || error === 'interrupted' ? resolve() : reject(new Error(error));
      speechSynthesis.speak(words);
    });
  },

  stop: async () => window.speechSynthesis?.cancel(),
};

/** Resolves with the module, not the plugin: plugins seem to have every method, even `then`, so `await` would hang. */
const plugin = () => import('@capacitor-community/text-to-speech');

/** Until then, Android may still be connecting to its speech engine, and says that it has no voice. */
const connectedBy = clock.now() + 5000;

const phone: Speech = {
  async isAvailable() {
    const { TextToSpeech } = await plugin();
    while (!(await TextToSpeech.isLanguageSupported({ lang: 'zh-CN' })).supported) {
      if (clock.now() > connectedBy) return false;
      await wait(300);
    }
    return true;
  },
  async speak(text) {
    const { TextToSpeech } = await plugin();
    await TextToSpeech.speak({ text, lang: 'zh-CN', category: 'playback' });
  },
  async stop() {
    const { TextToSpeech } = await plugin();
    await TextToSpeech.stop();
  },
};

/** Phones use a plugin, because Android's web view has no speech synthesis. */
export const speech: Speech = isNative() ? phone : web;
