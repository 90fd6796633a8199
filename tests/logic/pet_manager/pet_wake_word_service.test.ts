import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { CameraUtils } from '@/app/core/utils/camera_utils';
import { fallbackConversationId } from '@/app/modules/pet_manager/controllers/pet_ai_chat';
import { guideKey, PetManagerController } from '@/app/modules/pet_manager/controllers/pet_manager_controller';
import { clock } from '@/platform/clock';
import { microphone } from '@/platform/microphone';
import { preferences } from '@/platform/preferences';
import type { ScriptedWakeWord } from '@/platform/scripted_wake_word';
import { WakeWordFailure, wakeWord } from '@/platform/wake_word';
import { openBlankPages } from '../blank_pages.ts';
import { server, withServer, xiaoman } from '../stand_in.ts';
import { time } from '../time.ts';

withServer({ as: xiaoman });

vi.mock('@/platform/microphone', () => ({ microphone: { open: vi.fn() } }));
vi.mock('@/platform/speech', () => ({ speech: { isAvailable: async () => false, stop: async () => {} } }));
vi.mock('@/platform/audio_player', () => ({
  openSound: async () => ({ duration: 8000, play: () => new Promise(() => {}), stop() {} }),
}));
vi.mock('@/platform/simulated', async () => {
  const { ScriptedWakeWord } = await import('@/platform/scripted_wake_word');
  return { simulated: { wakeWord: new ScriptedWakeWord() } };
});

const scripted = wakeWord as ScriptedWakeWord;
let pet: PetManagerController;
let openMicrophones: number;
let speak: (loudness: number) => void;

beforeEach(async () => {
  openMicrophones = 0;
  vi.spyOn(CameraUtils, 'requestMicrophonePermission').mockResolvedValue(true);
  vi.mocked(microphone.open).mockImplementation(async (onFrame) => {
    openMicrophones++;
    speak = (loudness) => onFrame(new Uint8Array(3200).fill(loudness));
    return { stop: async () => void openMicrophones-- };
  });
  time.stop();
  preferences.set(guideKey, 'true');
  await openBlankPages('/main/tab', '/mall', '/square/video/info');
  pet = new PetManagerController();
  pet.show(nav.page as Entry);
});
afterEach(() => {
  pet.wake.close();
});

const reach = (status: string) => time.advanceUntil(() => expect(pet.wake.status).toContain(status));

async function ask(answer: object) {
  server.control.nextAnswer({ type: 'response', ...answer });
  for (let i = 0; i < 20; i++) {
    speak(64);
    await time.advance(100);
  }
  await time.advance(3000);
  speak(0);
}

test('called by its name, 小屿 listens, answers, listens on, and waits for its name after a silence', async () => {
  await reach('正在监听');
  expect(scripted.say()).toBe(true);
  await reach('请直接说出你的问题');
  expect(openMicrophones).toBe(1);
  await ask({ answer: '多喝水', recognized_text: '口苦怎么办' });
  await reach('请继续说出你的问题');
  expect(pet.chat.chatMessages.map(({ text }) => text)).toEqual(['口苦怎么办', '多喝水']);
  await reach('正在监听');
  expect([openMicrophones, pet.wake.isListening]).toEqual([0, true]);
});

test('a talk ends soon if the server understands nothing, as in a noisy room', async () => {
  await reach('正在监听');
  scripted.say();
  await reach('请直接说出你的问题');
  server.control.nextAnswer({ type: 'error', code: 'ERR_ASR_INVALID' });
  speak(64);
  await time.advance(3000);
  speak(0);
  await time.advance(12_000);
  expect(pet.wake.isListening).toBe(true);
});

test('a talk ends after ten minutes, which a television could otherwise prolong all night', async () => {
  await reach('正在监听');
  scripted.say();
  await reach('请直接说出你的问题');
  vi.mocked(microphone.open).mockClear();
  time.stop(clock.now() + 10 * 60_000);
  await ask({ answer: '好的', recognized_text: '今天的新闻' });
  await reach('正在监听');
  expect(microphone.open).not.toHaveBeenCalled();
});

test('opening another page during a talk closes the microphone and stops listening', async () => {
  await reach('正在监听');
  scripted.say();
  await reach('请直接说出你的问题');
  nav.push('/mall');
  await time.advance(20_000);
  expect([openMicrophones, pet.wake.isListening, scripted.say()]).toEqual([0, false, false]);
  nav.pop();
  await reach('正在监听');
});

test('after a sound that the resident starts during a talk, 小屿 waits for its name again', async () => {
  await reach('正在监听');
  scripted.say();
  await reach('请直接说出你的问题');
  pet.speech.playBase64Audio('AAAA');
  await reach('正在监听');
  expect(scripted.say()).toBe(true);
});

test('an answer is spoken to its end on the page that it opens, but not over a film', async () => {
  await reach('正在监听');
  scripted.say();
  await reach('请直接说出你的问题');
  await ask({ answer: '为您打开商圈', audio: 'AAAA' });
  await reach('可直接打断');
  nav.push('/mall');
  await time.advance(1000);
  expect(pet.speech.isSpeechOutputActive).toBe(true);
  nav.push('/square/video/info', 1);
  expect(pet.speech.isSpeechOutputActive).toBe(false);
});

test.each([
  ['a microphone that another app holds is tried again', new Error('busy'), 3, true],
  ['a build without the model gives up at once', new WakeWordFailure('模型加载失败', true), 1, false],
])('%s', async (_, error, count, isListening) => {
  pet.wake.close();
  const listen = vi.spyOn(scripted, 'listen').mockRejectedValueOnce(error).mockRejectedValueOnce(error);
  listen.mockClear();
  pet = new PetManagerController();
  pet.show(nav.page as Entry);
  await time.advance(5000);
  expect([listen.mock.calls.length, pet.wake.isListening]).toEqual([count, isListening]);
});

test('a talk uses the standing conversation when the server creates no new one', async () => {
  await reach('正在监听');
  server.control.next('im/friend/ai/conversation', { envelope: { code: 200, data: {} } });
  scripted.say();
  await reach('请直接说出你的问题');
  expect(server.control.requestsTo('im/friend/ai')).toHaveLength(1);
  expect(pet.chat.conversationId).not.toBe(fallbackConversationId);
});
