import { observable } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PetManagerController } from '@/app/modules/pet_manager/controllers/pet_manager_controller';
import type { PetWakeWordService } from '@/app/modules/pet_manager/services/pet_wake_word_service';
import { settings } from '@/settings';
import { eventually } from '../eventually.ts';
import { time } from '../time.ts';

const recordings = vi.hoisted(() => ({
  opened: 0,
  open: 0,
  record: (_: Uint8Array) => {},
  cutOff: () => {},
}));
const radio = vi.hoisted(() => ({ isOn: false }));
vi.mock('@/platform/other_sound', () => ({ isOtherSoundOn: async () => radio.isOn }));
const permissions = vi.hoisted(() => ({
  request: vi.fn(async () => 'granted'),
  check: async () => 'granted',
}));
vi.mock('@/platform/permissions', () => ({ permissions }));
vi.mock('@/platform/microphone', () => ({
  microphone: {
    async open(onFrame: (frame: Uint8Array) => void, { onLost }: { onLost: () => void }) {
      recordings.record = onFrame;
      recordings.cutOff = onLost;
      recordings.opened++;
      recordings.open++;
      return { stop: async () => void recordings.open-- };
    },
  },
}));

/**
 * A fake worker with recognisers. Like the real one, it answers with `undefined` when a request has no result, and with
 * an error when its recogniser is missing.
 */
class Recogniser {
  static last: Recogniser;
  static loaded = Promise.resolve();
  unanswered = 0;
  /** The words in the next recording. */
  saying = '';
  newest = '';
  /** What each recogniser has heard. */
  readonly #heard = new Map<string, string>();
  onmessage = (_: { data: unknown }) => {};
  onerror = () => {};
  isEnded = false;
  terminate = () => {
    this.isEnded = true;
  };
  constructor() {
    Recogniser.last = this;
  }
  async postMessage({ action, recognizerId = '' }: { action: string; recognizerId?: string }) {
    this.unanswered++;
    const words = action === 'audioChunk' ? this.saying : '';
    if (words) this.saying = '';
    if (action === 'create') this.newest = recognizerId;
    if (action === 'load') await Recogniser.loaded;
    await new Promise(setImmediate);
    const isMissing = recognizerId && action !== 'create' && !this.#heard.has(recognizerId);
    const heard = (this.#heard.get(recognizerId) ?? '') + words;
    this.#heard.set(recognizerId, heard);
    const answers: Record<string, object> = {
      load: { event: 'load', result: true },
      audioChunk: { event: 'partialresult', recognizerId, result: { partial: heard } },
      retrieveFinalResult: { event: 'result', recognizerId, result: { text: heard } },
      remove: { event: 'result', recognizerId, result: { text: heard } },
    };
    if (action === 'retrieveFinalResult' || action === 'remove') this.#heard.delete(recognizerId);
    this.onmessage({ data: isMissing ? { event: 'error', recognizerId } : answers[action] });
    this.unanswered--;
  }
}

const phone = Object.assign(new EventTarget(), { hidden: false });
let pet: { mayListen: boolean };
let wake: PetWakeWordService;

beforeEach(async () => {
  vi.stubGlobal('Worker', Recogniser);
  vi.stubGlobal('document', phone);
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
  [
    'reports an error',
    (worker: Recogniser) => worker.onmessage({ data: { event: 'error', recognizerId: worker.newest } }),
  ],
  ['crashes', (worker: Recogniser) => worker.onerror()],
])('a recogniser that %s while listening closes the microphone, and is replaced later', async (_, fail) => {
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  const broken = Recogniser.last;
  fail(broken);
  expect([wake.status, wake.isListening, recordings.open]).toEqual(['语音唤醒恢复失败', false, 0]);
  pet.mayListen = false;
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  expect(Recogniser.last).not.toBe(broken);
});

test('when a headset is taken off, 小屿 listens again, but not in an endless loop', async () => {
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  time.stop();
  recordings.cutOff();
  recordings.cutOff();
  await time.advanceUntil(() => expect(wake.status).toContain('正在监听'));
  expect([wake.isListening, recordings.opened, recordings.open]).toEqual([true, 2, 1]);
  recordings.cutOff();
  await time.advance(10_000);
  expect([wake.isListening, recordings.opened, recordings.open]).toEqual([false, 2, 0]);
});

test('小屿 waits with the microphone until the radio is off, which it would end', async () => {
  radio.isOn = true;
  time.stop();
  pet.mayListen = true;
  await time.advance(60_000);
  expect([wake.status, recordings.opened]).toEqual(['语音唤醒已暂停', 0]);
  radio.isOn = false;
  await time.advanceUntil(() => expect(wake.status).toContain('正在监听'));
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
  await eventually(() => expect(loading.unanswered).toBe(0));
  expect(recordings.opened).toBe(0);
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  expect([recordings.open, Recogniser.last]).toEqual([1, loading]);
});

test.each([
  { state: 'loads', loaded: new Promise<void>(() => {}), open: 0 },
  { state: 'listens', loaded: Promise.resolve(), open: 1 },
])('a recogniser that $state ends in the background, and begins again', async ({ loaded, open }) => {
  const before = Recogniser.last;
  Recogniser.loaded = loaded;
  pet.mayListen = true;
  await eventually(() => expect([Recogniser.last === before, recordings.open]).toEqual([false, open]));
  phone.hidden = true;
  phone.dispatchEvent(new Event('visibilitychange'));
  pet.mayListen = false;
  expect([Recogniser.last.isEnded, recordings.open]).toEqual([true, 0]);
  Recogniser.loaded = Promise.resolve();
  phone.hidden = false;
  phone.dispatchEvent(new Event('visibilitychange'));
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  expect([Recogniser.last.isEnded, recordings.open]).toEqual([false, 1]);
});

test.each([
  { call: 'wakes 小屿 once', isLeaving: false, times: 1 },
  { call: 'is forgotten when the resident leaves', isLeaving: true, times: 0 },
])('a call $call', async ({ isLeaving, times }) => {
  const { wakeWord } = await import('@/platform/wake_word');
  const onWake = vi.fn();
  await wakeWord.listen(onWake, vi.fn());
  Recogniser.last.saying = '小雨 小雨';
  recordings.record(new Uint8Array(3200));
  if (isLeaving) await wakeWord.stop();
  else await eventually(() => expect(onWake).toHaveBeenCalled());
  await wakeWord.listen(onWake, vi.fn());
  recordings.record(new Uint8Array(3200));
  await eventually(() => expect(Recogniser.last.unanswered).toBe(0));
  expect(onWake).toHaveBeenCalledTimes(times);
});

test('the phone is asked for its microphone only once', async () => {
  const { wakeWord } = await import('@/platform/wake_word');
  await wakeWord.listen(vi.fn(), vi.fn());
  permissions.request.mockClear();
  await wakeWord.stop();
  await wakeWord.listen(vi.fn(), vi.fn());
  expect(permissions.request).not.toHaveBeenCalled();
});

test('sound that comes late from the last recording is no failure', async () => {
  const { wakeWord } = await import('@/platform/wake_word');
  const onFailure = vi.fn();
  await wakeWord.listen(vi.fn(), onFailure);
  const recordLate = recordings.record;
  await wakeWord.stop();
  await wakeWord.listen(vi.fn(), onFailure);
  recordLate(new Uint8Array(3200));
  await eventually(() => expect(Recogniser.last.unanswered).toBe(0));
  expect(onFailure).not.toHaveBeenCalled();
});

// Comes last, because it is for good.
test('a phone that falls ten seconds behind stops listening for good, and says so', async () => {
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  const record = (frames: number) => {
    for (let i = 0; i < frames; i++) recordings.record(new Uint8Array(3200));
  };
  record(100);
  await eventually(() => expect(Recogniser.last.unanswered).toBe(0));
  record(100);
  expect(wake.isListening).toBe(true);
  record(1);
  expect([wake.status, wake.isListening, recordings.open]).toEqual(['语音唤醒不可用', false, 0]);
  time.stop();
  pet.mayListen = false;
  pet.mayListen = true;
  await time.advance(5000);
  expect([wake.status, recordings.opened]).toEqual(['语音唤醒不可用', 1]);
});
