/*
 * Checks how the plugin turns raw replies and events of the phone into typed results and into its
 * record of the connected ring. Each test gets a new scripted phone with a plugin on top: replies
 * are set by method name, events are sent with emit, and the recorded calls show what the plugin
 * asked for and in which order. The last two tests leave the plugin out and feed maps straight to
 * the fromJson parsers.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { RingProductPlugin } from '@/ring_product_plugin/ring_product_plugin';
import {
  BluetoothDevice,
  BodyIndexDataInfo,
  CombinedDataDataInfo,
  DeviceBasicInfo,
  HistoryWearInfo,
  SleepDataInfo,
} from '@/ring_product_plugin/ring_product_plugin_data_type';
import { ScriptedRing } from '@/ring_product_plugin/scripted_ring';
import { time } from '../time.ts';

const deviceInfo = { macAddress: 'AA:01', deviceIdentifier: 'id-1', name: 'V8', rssiValue: -60 };

let phone: ScriptedRing;
let ring: RingProductPlugin;

beforeEach(() => {
  // Time stands still until a test advances it, so a pause can be checked to the millisecond.
  time.stop();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  phone = new ScriptedRing();
  ring = new RingProductPlugin(phone);
});

const methods = () => phone.calls.map(([method]) => method);

test('listeners know a connected ring at once, and its details are requested one after the other', async () => {
  let answerFeature = (_: unknown) => {};
  // Keeps the first reply open until the test calls answerFeature, which shows whether the later
  // requests wait for it.
  phone.replies.getDeviceFeature = () => new Promise((resolve) => (answerFeature = resolve));
  const seen: unknown[] = [];
  // Reads connectedDevice while the event is being delivered, so the plugin has to record the ring
  // before it calls the listener.
  ring.BleInit.onListening(() => seen.push(ring.connectedDevice?.macAddress));

  phone.emit({ bluetoothStateChange: 2, deviceInfo });
  expect(seen).toEqual(['AA:01']);
  await time.advance(599);
  expect(methods()).toEqual(['clearQueue']);
  await time.advance(1);
  expect(methods()).toEqual(['clearQueue', 'getDeviceFeature']);
  // Code 1 leaves deviceFeature unset, but the two remaining requests must still go out. Advancing
  // by 0 gives the waiting promises a chance to run.
  answerFeature({ code: 1 });
  await time.advance(0);
  expect(methods()).toEqual(['clearQueue', 'getDeviceFeature', 'queryDeviceMCU', 'queryDeviceModel']);
  expect(ring.connectedDevice?.deviceFeature).toBeUndefined();
});

// The number is how often the listener hears the event: both maps are passed on although they
// record no ring, while the text is dropped.
test.each([
  ['a connection but no device info', { bluetoothStateChange: 2 }, 1],
  ['another link state', { bluetoothStateChange: 1, deviceInfo }, 1],
  ['a text instead of a map', 'bluetoothStateChange', 0],
])('records no ring on an event with %s', (_, event, heard) => {
  const replaced = vi.fn();
  const listener = vi.fn();
  // A second call to onListening takes the place of the first, so only the later listener may be
  // called.
  ring.BleInit.onListening(replaced);
  ring.BleInit.onListening(listener);
  phone.emit(event);
  expect(listener).toHaveBeenCalledTimes(heard);
  expect(replaced).not.toHaveBeenCalled();
  expect(ring.connectedDevice).toBeUndefined();
  expect(phone.calls).toEqual([]);
});

// Each row holds the method, the raw reply, the call and the expected result. A missing chip
// number reads like 7, as nrf52832. A null reply gives an empty list for a scan but undefined for
// the Bluetooth state. With code 5 the code is kept and the record that came with it is dropped.
test.each<[string, unknown, (ring: RingProductPlugin) => Promise<unknown>, unknown]>([
  ['queryDeviceMCU', { code: 0, data: 7 }, (r) => r.queryDeviceMCU(), { code: 0, data: 'nrf52832' }],
  ['queryDeviceMCU', { code: 0 }, (r) => r.queryDeviceMCU(), { code: 0, data: 'nrf52832' }],
  ['queryDeviceMCU', { code: 0, data: 3 }, (r) => r.queryDeviceMCU(), { code: 0, data: 'jl701n' }],
  ['queryDeviceModel', { code: 0 }, (r) => r.queryDeviceModel(), { code: 0, data: '' }],
  ['scanDevice', null, (r) => r.BleInit.scanDevice(3), []],
  ['getBluetoothState', null, (r) => r.BleInit.getBluetoothState(), undefined],
  [
    'queryDeviceHealthData',
    { code: 5, data: [{ startTimeStamp: 1, heartRate: 70 }] },
    (r) => r.HealthData.queryDeviceHealthData(2),
    { code: 5, data: [] },
  ],
  ['queryDeviceHealthData', { code: 0 }, (r) => r.HealthData.queryDeviceHealthData(9), { code: 0, data: [] }],
])('reads the reply of %s: %j', async (method, reply, ask, result) => {
  phone.replies[method] = () => reply;
  expect(await ask(ring)).toEqual(result);
});

test('refuses malformed health data without repeating it in the error', async () => {
  phone.replies.queryDeviceHealthData = () => ({ code: 0, data: [{ startTimeStamp: 1, heartRate: '131' }] });
  // The pattern is anchored at both ends, so the message cannot also contain the refused value
  // 131.
  await expect(ring.HealthData.queryDeviceHealthData(2)).rejects.toThrow(/^heartRate is not an integer$/);
});

test('forgets the ring only when the phone has disconnected it', async () => {
  ring.connectedDevice = BluetoothDevice.fromJson(deviceInfo);
  phone.replies.disconnectDevice = () => false;
  expect(await ring.BleInit.disconnectDevice()).toBe(false);
  expect(ring.connectedDevice).toBeDefined();
  phone.replies.disconnectDevice = () => true;
  await ring.BleInit.disconnectDevice();
  expect(ring.connectedDevice).toBeUndefined();
});

test('reads what the ring sends about itself', () => {
  const info = {
    deviceID: 8,
    deviceType: 1,
    batteryStatus: 2,
    batteryPower: 40,
    firmwareMajorVersion: 2,
    firmwareSubVersion: 13,
  };
  expect(DeviceBasicInfo.fromJson(info)).toMatchObject({
    deviceType: 'ring',
    batteryStatus: 'charging',
    firmwareVersion: '2.13',
  });
  // An empty map is accepted and gives defaults, but a map with deviceID alone throws a TypeError.
  // A device type without a name, such as 5, is a RangeError instead.
  expect(DeviceBasicInfo.fromJson({})).toMatchObject({ deviceType: 'watch', firmwareVersion: '0.00' });
  expect(() => DeviceBasicInfo.fromJson({ ...info, deviceType: 5 })).toThrow(RangeError);
  expect(() => DeviceBasicInfo.fromJson({ deviceID: 8 })).toThrow(TypeError);
  expect(() => BluetoothDevice.fromJson({ ...deviceInfo, firmwareVersion: '1' })).toThrow(TypeError);
});

test('reads health records as strictly as each of them allows', () => {
  const combined = { startTimeStamp: 1, bloodOxygen: 98, respirationRate: 16, hrv: 45, cvrr: 0 };
  // Temperature may arrive as text that holds a number, so '36.5' becomes 36.5, while empty text
  // throws. In this record without bloodGlucose, fat comes out as 0 although 20 was sent.
  expect(CombinedDataDataInfo.fromJson({ ...combined, temperature: '36.5', fat: 20 })).toEqual({
    ...combined,
    temperature: 36.5,
    fat: 0,
    bloodGlucose: 0,
  });
  expect(() => CombinedDataDataInfo.fromJson({ ...combined, temperature: '' })).toThrow(TypeError);

  const sleep = { isNewSleepProtocol: true, startTimeStamp: 1, endTimeStamp: 2 };
  const stages = { deepSleepSeconds: 3, lightSleepSeconds: 4, remSleepSeconds: 5 };
  expect(SleepDataInfo.fromJson({ ...sleep, ...stages, detail: 'none' }).detail).toEqual([]);

  // Wear records do not throw on bad text: 'soon' becomes 0, and '2' is read as the number 2.
  expect(HistoryWearInfo.fromJson({ startTimeStamp: 'soon', ringWearingType: '2' })).toEqual({
    startTimeStamp: 0,
    wearType: 2,
  });
  // The indexes are turned into text, so a missing one becomes the word 'null', which a check for
  // null does not catch.
  expect(BodyIndexDataInfo.fromJson({ hrvIndex: 4 })).toMatchObject({ hrvIndex: '4', vo2max: 'null' });
});
