import { observable } from 'mobx';
import { expect, test, vi } from 'vitest';
import type { PetManagerController } from '@/app/modules/pet_manager/controllers/pet_manager_controller';
import { settings } from '@/settings';
import { eventually } from '../eventually.ts';

const stopRecording = vi.hoisted(() => vi.fn(async () => {}));
vi.mock('@/platform/microphone', () => ({ microphone: { open: async () => ({ stop: stopRecording }) } }));
vi.mock('@/platform/permissions', () => ({ permissions: { request: async () => 'granted' } }));

/** Loads its model, and answers a request without a result with nothing, as the real one does. */
class Recogniser {
  static last: Recogniser;
  onmessage = (_: { data: unknown }) => {};
  onerror = () => {};
  terminate = vi.fn();
  constructor() {
    Recogniser.last = this;
  }
  postMessage({ action }: { action: string }) {
    queueMicrotask(() =>
      this.onmessage({ data: action === 'load' ? { event: 'load', result: true } : undefined }),
    );
  }
}

test.each([
  ['refuses what it hears', () => Recogniser.last.onmessage({ data: { event: 'error' } })],
  ['breaks down', () => Recogniser.last.onerror()],
])('a recogniser that %s while it listens closes the microphone, and listens anew later', async (_, fail) => {
  vi.stubGlobal('Worker', Recogniser);
  settings.wakeWordModel = 'wake_word.tgz';
  const { PetWakeWordService } = await import('@/app/modules/pet_manager/services/pet_wake_word_service');
  const pet = observable({ mayListen: true, voice: {}, speech: {} });
  const wake = new PetWakeWordService(pet as unknown as PetManagerController);
  await eventually(() => expect(wake.status).toContain('正在监听'));
  stopRecording.mockClear();

  fail();
  expect([wake.status, wake.isListening]).toEqual(['语音唤醒恢复失败', false]);
  expect(stopRecording).toHaveBeenCalledOnce();
  const broken = Recogniser.last;
  pet.mayListen = false;
  pet.mayListen = true;
  await eventually(() => expect(wake.status).toContain('正在监听'));
  expect(Recogniser.last).not.toBe(broken);
  wake.close();
});
