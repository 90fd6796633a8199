/*
 * Runs the phone's ring channel against a faked Capacitor bridge, with one call and one event
 * going through it. Both fakes share a map of listeners by plugin name, which shows when listening
 * has begun and when it has ended.
 */
import { expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

test('reaches the ring through the two plugins of the phone', async () => {
  const listeners = new Map<string, (message: unknown) => void>();
  const methods = [
    { name: 'invoke', rtype: 'promise' },
    { name: 'addListener', rtype: 'callback' },
    { name: 'removeListener', rtype: 'promise' },
  ];
  vi.stubGlobal('androidBridge', {});
  vi.stubGlobal('Capacitor', {
    PluginHeaders: [
      { name: 'ring_product_plugin_method_channel', methods },
      { name: 'ring_product_plugin_event_channel', methods },
    ],
    nativePromise: async (plugin: string, method: string, options: { method?: string }) => {
      if (method === 'removeListener') listeners.delete(plugin);
      return { result: options.method === 'scanDevice' ? [] : undefined };
    },
    nativeCallback: async (plugin: string, _method: string, _options: unknown, listener: () => void) => {
      listeners.set(plugin, listener);
      return 'callback';
    },
  });
  // Imported only after the stubs are in place, so that the module finds the faked globals when it
  // first runs.
  const channel = (await import('@/platform/ring_channel')).ringChannel();

  expect(await channel.invoke('scanDevice', 3)).toEqual([]);
  const heard = vi.fn();
  const stop = channel.listen(heard);
  // The listener is registered asynchronously, so the map may still be empty when listen returns.
  await eventually(() => expect(listeners.size).toBe(1));
  listeners.get('ring_product_plugin_event_channel')?.({ event: { bluetoothStateChange: 0 } });
  expect(heard).toHaveBeenCalledWith({ bluetoothStateChange: 0 });
  stop();
  await eventually(() => expect(listeners.size).toBe(0));
});
