import { expect, test, vi } from 'vitest';
import { openPlayer } from '@/platform/audio_player';

/** Like the web view's, but `resume` is what Android does after a phone call. */
class FakeAudio {
  static last: FakeAudio;
  paused = true;
  onplay: (() => void) | null = null;
  constructor() {
    FakeAudio.last = this;
  }
  async play() {
    this.paused = false;
    await Promise.resolve();
    this.onplay?.();
  }
  pause() {
    this.paused = true;
  }
}

test('a voice message that was left during a phone call stays silent afterwards, and can be played again', async () => {
  vi.stubGlobal('Audio', FakeAudio);
  const message = openPlayer('message.m4a', () => {});
  await message.play();
  message.pause();
  await FakeAudio.last.play();
  expect(FakeAudio.last.paused).toBe(true);
  await message.play();
  expect(FakeAudio.last.paused).toBe(false);
});
