import { beforeEach, expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

let page: EventTarget;
let locks: Set<object>;
let isTouched: boolean;
let keepAwake: (isOn: boolean) => void;

beforeEach(async () => {
  page = Object.assign(new EventTarget(), { hidden: false });
  locks = new Set();
  isTouched = false;
  let isAllowed = false;
  // Like iPhones, refuses until it has been asked at a touch.
  const request = async () => {
    isAllowed ||= isTouched;
    if (!isAllowed) throw new Error('Permission was denied');
    const lock = {
      get released() {
        return !locks.has(lock);
      },
      release: async () => locks.delete(lock),
    };
    locks.add(lock);
    return lock;
  };
  vi.stubGlobal('document', page);
  vi.stubGlobal('navigator', { wakeLock: { request } });
  vi.resetModules();
  ({ keepAwake } = await import('@/platform/keep_awake'));
});

async function touch() {
  isTouched = true;
  page.dispatchEvent(new Event('click'));
  await new Promise(setImmediate);
  isTouched = false;
}

test('the screen stays on until keepAwake(false), also after the app was in the background', async () => {
  await touch();
  expect(locks.size).toBe(0);
  keepAwake(true);
  await eventually(() => expect(locks.size).toBe(1));
  // The phone releases the lock while the app is in the background.
  locks.clear();
  page.dispatchEvent(new Event('visibilitychange'));
  await eventually(() => expect(locks.size).toBe(1));
  // A call during a measurement.
  const [lock] = locks;
  keepAwake(true);
  keepAwake(false);
  await new Promise(setImmediate);
  expect([...locks][0]).toBe(lock);
  keepAwake(false);
  await eventually(() => expect(locks.size).toBe(0));
});

test('a call that comes before the first touch keeps the screen on once it is answered', async () => {
  keepAwake(true);
  await new Promise(setImmediate);
  await touch();
  expect(locks.size).toBe(1);
});
