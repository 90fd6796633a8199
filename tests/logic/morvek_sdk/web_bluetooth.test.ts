/*
 * Runs the client against a fake `navigator.bluetooth` instead of the simulated devices, to check
 * the path through the browser's Bluetooth interface. The stub records what is written and can
 * send notifications back as DOM events. It must be installed before the client is created and
 * used. Time is real here, so the final events are awaited with `eventually`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { controlFrame } from '@/morvek_sdk/simulated_pulse_devices';
import { RuzBleClient } from '@/morvek_sdk/src/ruz_ble_client';
import { eventually } from '../eventually.ts';

afterEach(() => {
  vi.unstubAllGlobals();
});

/** A browser's Bluetooth with a pulse device in reach, as far as the plugin uses it. */
function stubWebBluetooth(commandProperties: object) {
  // Each entry reads as short UUID, byte count and, for a write without response, 'quick'.
  const written: string[] = [];
  const device = Object.assign(new EventTarget(), { id: 'chosen', name: 'mv-1', gatt: {} });
  const service = { uuid: '0000fff0-0000-1000-8000-00805f9b34fb', device };
  const characteristic = (short: string, properties: object) =>
    Object.assign(new EventTarget(), {
      uuid: `0000${short}-0000-1000-8000-00805f9b34fb`,
      service,
      properties,
      value: new DataView(new ArrayBuffer(0)),
      getDescriptors: async () => [],
      readValue: async () => new DataView(new ArrayBuffer(1)),
      startNotifications: async () => {},
      writeValueWithResponse: async (data: DataView) => written.push(`${short} ${data.byteLength}`),
      writeValueWithoutResponse: async (data: DataView) => written.push(`${short} ${data.byteLength} quick`),
    });
  const command = characteristic('fff2', commandProperties);
  const modem = characteristic('fff3', { write: true, notify: true });
  const found = {
    ...service,
    getCharacteristics: async () => [command, modem],
    getCharacteristic: async (uuid: string) => [command, modem].find((each) => each.uuid === uuid),
  };
  // Filled in last because of a cycle: the services refer to the device, and its `gatt` has to
  // return them.
  device.gatt = {
    connect: async () => {},
    // A requested disconnect raises the same event as a lost link, as in a browser.
    disconnect: () => device.dispatchEvent(new Event('gattserverdisconnected')),
    getPrimaryServices: async () => [found],
    getPrimaryService: async () => found,
  };
  vi.stubGlobal('navigator', {
    bluetooth: { getAvailability: async () => true, requestDevice: async () => device },
  });
  return {
    written,
    device,
    notify(bytes: Uint8Array) {
      // `slice` copies the bytes into a buffer of exactly their length, since a view may share a
      // larger one. The value is set before the event because listeners read it from the
      // characteristic.
      modem.value = new DataView(bytes.slice().buffer);
      modem.dispatchEvent(new Event('characteristicvaluechanged'));
    },
  };
}

// The properties of the characteristic decide how a command is written, so the client must not try
// a way that it does not offer.
test.each([
  [{ writeWithoutResponse: true }, 'fff2 63 quick'],
  [{ write: true }, 'fff2 63'],
])('a browser reaches the device that the resident picks, if that takes %j', async (properties, command) => {
  const { written, device, notify } = stubWebBluetooth(properties);
  // Without an argument the client uses the platform's Bluetooth, here the stubbed browser.
  const client = new RuzBleClient();
  const heard: unknown[] = [];
  client.errorStream.listen((error) => heard.push(error));
  client.parsedFrameStream.listen(({ kind }) => heard.push(kind));
  client.connectionInfoStream.listen((info) => heard.push(info));

  await client.startDiscovery();
  const [found] = client.discoveredDevices;
  expect(found).toMatchObject({ id: 'chosen', name: 'mv-1' });
  if (found) await client.connect(found);
  await client.startMeasure();
  // Connecting writes the 8 set-up bytes to fff3; only then does the 63-byte start command go to
  // fff2.
  expect(written).toEqual(['fff3 8', command]);

  notify(controlFrame(1));
  device.dispatchEvent(new Event('gattserverdisconnected'));
  // Errors would land in the same list, so this also proves that there were none. The first null
  // is emitted as connecting begins, the last by the lost link.
  await eventually(() => expect(heard).toEqual([null, { deviceId: 'chosen' }, 'control', null]));
});
