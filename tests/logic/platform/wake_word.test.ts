import { observable } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PetManagerController } from '@/app/modules/pet_manager/controllers/pet_manager_controller';
import type { PetWakeWordService } from '@/app/modules/pet_manager/services/pet_wake_word_service';
import { settings } from '@/settings';
import { eventually } from '../eventually.ts';

const recordings = vi.hoisted(() => ({ opened: 0, open: 0, record: (_: Uint8Array) => {} }));
vi.mock('@/platform/permissions', () => ({ permissions: { request: async () => 'granted' } }));
vi.mock('@/platform/microphone', () => ({
  microphone: {
    async open(onFrame: (frame: Uint8Array) => void) {
      recordings.record = onFrame;
      recordings.opened++;
      recordings.open++;
      return { stop: async () => void recordings.open-- };
    },
  },
}));

/** A fake recogniser. Like the real one, it answers with `undefined` when a request has no result. */
class Recogniser {
  static last: Recogniser;
  static loaded = Promise.resolve();
  answered = '';
  /** The words since the last final result. */
  heard = '';
  onmessage = (_: { data: unknown }) => {};
  onerror = () => {};
  terminate = () => {};
  constructor() {
    Recogniser.last = this;
  }
  async postMessage({ action }: { action: string }) {
    if (action === 'load') await Recogniser.loaded;
    await new Promise(setImmediate);
    const answers: Record<string, object> = {
      load: { event: 'load', result: true },
      audioChunk: { event: 'partialresult', result: { partial: this.heard } },
      retrieveFinalResult: { event: 'result', result: { text: this.heard } },
    };
    if (action === 'retrieveFinalResult') this.heard = '';
    this.onmessage({ data: answers[action] });
    this.answered = action;
  }
}

let pet: { mayListen: boolean };
let wake: PetWakeWordService;

beforeEach(async () => {
  vi.stubGlobal('Worker', Recogniser);
  settings.wakeWordModel = 'wake_word.tgz';
  Object.assign(recordings, { opened: 0, open: 0 });
  const { PetWakeWordService } = await import('@/app/modules/pet_manager/services/pet_wake_word_service');
  pet = observable({ mayListen: false, voice: {}, speech: {} });
  wake = new PetWakeWordService(pet as PetManagerController);
});
afterEach(() => {
  wake.close();
  // After this error, the next test loads a recogniser of its own.
  Recogniser.last.onerror();
});

test.each([
  ['reports an error', () => Recogniser.last.onmessage({ data: { event: 'error' } })],
  ['crashes', () => Recogniser.last.onerror()],
])('a recogniser that %s while listening closes the microphone, and is replaced later', async (_, fail) => {
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  const broken = Recogniser.last;
  fail();
  expect([wake.status, wake.isListening, recordings.open]).toEqual(['语音唤醒恢复失败', false, 0]);
  pet.mayListen = false;
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  expect(Recogniser.last).not.toBe(broken);
});

test('leaving while the model loads keeps the microphone closed until the resident is back', async () => {
  let load = () => {};
  Recogniser.loaded = new Promise((resolve) => {
    load = resolve;
  });
  const before = Recogniser.last;
  pet.mayListen = true;
  await eventually(() => expect(Recogniser.last).not.toBe(before));
  const loading = Recogniser.last;
  pet.mayListen = false;
  load();
  await eventually(() => expect(loading.answered).toBe('create'));
  expect(recordings.opened).toBe(0);
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  expect([recordings.open, Recogniser.last]).toEqual([1, loading]);
});

test('called once by its name, 小屿 wakes once', async () => {
  const { wakeWord } = await import('@/platform/wake_word');
  const onWake = vi.fn();
  const listen = async () => {
    await wakeWord.listen(onWake, vi.fn());
    Recogniser.last.answered = '';
    recordings.record(new Uint8Array(3200));
    await eventually(() => expect(Recogniser.last.answered).not.toBe(''));
  };
  await listen();
  Recogniser.last.heard = '小雨 小雨';
  await listen();
  await listen();
  expect(onWake).toHaveBeenCalledOnce();
});
