import { expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

test('leaving the app ends the measurement also while Android is still starting it', async () => {
  const done: string[] = [];
  // Android's service needs a moment to start. Then the plugin runs the calls that wait for it in reverse order.
  const waiting: (() => void)[] = [];
  const call = (_plugin: string, method: string) =>
    new Promise<unknown>((resolve) => {
      const run = () => {
        done.push(method);
        resolve({ value: true });
      };
      if (method === 'start' || waiting.length > 0) waiting.push(run);
      else run();
      if (method === 'start') resolve(undefined);
    });
  const methods = ['start', 'stop', 'updateHeaders'].map((name) => ({
    name,
    rtype: name === 'start' ? 'callback' : 'promise',
  }));
  vi.stubGlobal('androidBridge', {});
  vi.stubGlobal('Capacitor', {
    isNativePlatform: () => true,
    PluginHeaders: [
      { name: 'BackgroundGeolocation', methods },
      { name: 'LocationAlways', methods: [{ name: 'hasGps', rtype: 'promise' }] },
    ],
    nativePromise: call,
    nativeCallback: call,
  });
  const { geolocation } = await import('@/platform/geolocation');

  const leave = geolocation.watch(60_000, vi.fn(), vi.fn(), { title: '', text: '' });
  await eventually(() => expect(waiting).not.toHaveLength(0));
  leave();
  await eventually(() => expect(waiting).toHaveLength(2));
  for (const run of waiting.splice(0).reverse()) run();
  await eventually(() => expect(done.slice(-2)).toEqual(['start', 'stop']));
});
