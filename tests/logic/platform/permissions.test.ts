import { Capacitor } from '@capacitor/core';
import { expect, test, vi } from 'vitest';
import { permissions } from '@/platform/permissions';
import { eventually } from '../eventually.ts';
import { time } from '../time.ts';

test.each([
  ['NotAllowedError', 'denied'],
  ['NotReadableError', 'granted'],
])('a camera that fails with %s counts as %s', async (name, answer) => {
  const getUserMedia = () => Promise.reject(new DOMException('', name));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  expect(await permissions.request('camera')).toBe(answer);
});

test('Android only gets the next request once the open permission dialog is answered', async () => {
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android');
  const answers: (() => void)[] = [];
  const getUserMedia = () =>
    new Promise((_, reject) => answers.push(() => reject(new DOMException('', 'NotAllowedError'))));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  const camera = permissions.request('camera');
  const sound = permissions.request('microphone');
  await eventually(() => expect(answers).toHaveLength(1));
  answers[0]?.();
  expect(await camera).toBe('denied');
  await eventually(() => expect(answers).toHaveLength(2));
  answers[1]?.();
  expect(await sound).toBe('denied');
});

test('a request that Android never answers only holds up the next one until the resident touches the page', async () => {
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android');
  const page = new EventTarget();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  const getUserMedia = vi.fn(() => new Promise(() => {}));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  time.stop();
  permissions.request('camera');
  permissions.request('microphone');
  await time.advance(3000);
  expect(getUserMedia).toHaveBeenCalledOnce();
  page.dispatchEvent(new Event('pointerdown'));
  await time.settle();
  expect(getUserMedia).toHaveBeenCalledTimes(2);
});
