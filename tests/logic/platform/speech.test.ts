import { afterEach, expect, test, vi } from 'vitest';
import { speech } from '@/platform/speech';
import { time } from '../time.ts';

afterEach(() => vi.unstubAllGlobals());

test('speech is unavailable in a browser without voices, and no listener is left behind', async () => {
  const listeners = new Set();
  const speechSynthesis = {
    getVoices: () => [],
    addEventListener: (_: string, listener: unknown) => listeners.add(listener),
    removeEventListener: (_: string, listener: unknown) => listeners.delete(listener),
  };
  vi.stubGlobal('window', { speechSynthesis });
  time.stop();
  const isAvailable = speech.isAvailable();
  expect(listeners.size).toBe(1);
  await time.advance(1000);
  expect([await isAvailable, listeners.size]).toEqual([false, 0]);
});

test('a phone that is still connecting to its speech engine is asked again', async () => {
  const answers = [false, true];
  const isLanguageSupported = async () => ({ supported: answers.shift() });
  vi.doMock('@capacitor-community/text-to-speech', () => ({ TextToSpeech: { isLanguageSupported } }));
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true });
  vi.resetModules();
  const phone = await import('@/platform/speech');
  expect(await phone.speech.isAvailable()).toBe(true);
});
