import { expect, test, vi } from 'vitest';
import { eventually } from '../eventually.ts';

const device = { isConnected: false };
const listeners = new Map<string, (data?: unknown) => void>();
/** What Android's plugin does. */
const answers: Record<string, () => unknown> = {
  initialize: () => {},
  connect() {
    device.isConnected = true;
  },
  getServices() {
    if (!device.isConnected) throw new Error('Not connected to device.');
    return { services: [] };
  },
  startEnabledNotifications: () => {},
  disconnect() {
    device.isConnected = false;
    listeners.get('disconnected|D0:01')?.();
  },
};

vi.stubGlobal('androidBridge', {});
vi.stubGlobal('Capacitor', {
  isNativePlatform: () => true,
  PluginHeaders: [
    {
      name: 'BluetoothLe',
      methods: [
        ...Object.keys(answers).map((name) => ({ name, rtype: 'promise' })),
        { name: 'addListener', rtype: 'callback' },
        { name: 'removeListener' },
      ],
    },
  ],
  nativePromise: async (_plugin: string, method: string) => answers[method]?.(),
  nativeCallback: async (
    _plugin: string,
    _method: string,
    { eventName }: { eventName: string },
    heard: () => void,
  ) => {
    listeners.set(eventName, heard);
    return eventName;
  },
});
const { bleCentral } = await import('@/platform/ble_central');

test('switching Bluetooth off ends a connection, although the phone reports no lost device', async () => {
  const lost = vi.fn();
  await bleCentral.connect('D0:01', 1000, lost);
  expect(device.isConnected).toBe(true);
  for (const _ of ['turning off', 'off']) listeners.get('onEnabledChanged')?.({ value: false });
  await eventually(() => expect(device.isConnected).toBe(false));
  expect(lost).toHaveBeenCalledOnce();
});

test('a device whose services were not found is disconnected, so that the next search finds it', async () => {
  const lost = vi.fn();
  vi.spyOn(answers, 'connect').mockImplementation(() => {
    device.isConnected = true;
    throw new Error('Service discovery failed.');
  });
  await expect(bleCentral.connect('D0:01', 1000, lost)).rejects.toThrow('Service discovery failed.');
  expect(device.isConnected).toBe(false);
  expect(lost).not.toHaveBeenCalled();
});
