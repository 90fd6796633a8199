import { expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

test('the screen stays on until keepAwake(false), also after the app was in the background', async () => {
  const page = Object.assign(new EventTarget(), { hidden: false });
  const locks = new Set<object>();
  const request = async () => {
    const lock = { release: async () => locks.delete(lock) };
    locks.add(lock);
    return lock;
  };
  vi.stubGlobal('document', page);
  vi.stubGlobal('navigator', { wakeLock: { request } });
  const { keepAwake } = await import('@/platform/keep_awake');

  keepAwake(true);
  await eventually(() => expect(locks.size).toBe(1));
  // The phone releases the lock while the app is in the background.
  locks.clear();
  page.dispatchEvent(new Event('visibilitychange'));
  await eventually(() => expect(locks.size).toBe(1));
  // A call during a measurement.
  keepAwake(true);
  keepAwake(false);
  await new Promise(setImmediate);
  expect(locks.size).toBe(1);
  keepAwake(false);
  await eventually(() => expect(locks.size).toBe(0));
});
