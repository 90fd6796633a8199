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
  requestLEScan: () => {},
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

test('a device is seen under the name that it advertises, whatever the phone remembers', async () => {
  const names: string[] = [];
  await bleCentral.scan([], ({ name }) => names.push(name));
  const flags = '020106';
  const short = '03086D76';
  const full = '06096D762D3100';
  for (const [rawAdvertisement, localName] of [
    [`${flags}${full}0000`],
    [`${flags}${short}${full}`, 'BT05'],
    [`${flags}0000`, 'mv-2'],
    [undefined, 'mv-3'],
  ])
    listeners.get('onScanResult')?.({ device: { deviceId: 'D0:01' }, localName, rawAdvertisement });
  expect(names).toEqual(['mv-1', 'mv-1', 'mv-2', 'mv-3']);
});
