/*
 * Drives the BLE client against simulated devices on a stopped clock, covering discovery,
 * connecting, commands, frame parsing and the ways a connection ends. Spies on the device or the
 * central inject failures and record calls, while listeners on the client's streams collect what
 * it reports. Listeners are attached before the step they observe, and work that takes time goes
 * through `after` or `time.advance`, since nothing timed happens otherwise.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import {
  controlFrame,
  SimulatedPulseDevice,
  SimulatedPulseDevices,
  waveFrame,
} from '@/morvek_sdk/simulated_pulse_devices';
import { RuzBleClient } from '@/morvek_sdk/src/ruz_ble_client';
import { time } from '../time.ts';
import { after, connectedClient, makeClient, sighted } from './pulse_device.ts';

beforeEach(() => {
  time.stop();
});

function errorsOf(client: RuzBleClient) {
  const errors: unknown[] = [];
  client.errorStream.listen((error) => errors.push(error));
  return errors;
}

test('discovery lists named devices once, and ends by itself', async () => {
  // Neither the placeholder name '未知设备' nor an empty name counts as a name, so only D0:01 may be
  // listed.
  const { client } = makeClient(new SimulatedPulseDevice('1', '未知设备'), new SimulatedPulseDevice('2', ''));
  const lists: string[][] = [];
  client.deviceListStream.listen((devices) => lists.push(devices.map(({ id }) => id)));

  await after(1100, client.startDiscovery());
  // The empty list comes from the start of the search, which clears earlier results; the repeated
  // entry shows that seeing a device again does not add it twice.
  expect(lists).toEqual([[], ['D0:01'], ['D0:01']]);

  await time.advance(30_000);
  // Lists from the search itself are discarded, so any list in the next five seconds would mean
  // that it is still running. The devices found remain available afterwards.
  lists.length = 0;
  await time.advance(5000);
  expect(lists).toEqual([]);
  expect(client.discoveredDevices).toHaveLength(1);
});

test('a device counts as connected after the modem has been set up and the MTU requested', async () => {
  const { client, device } = makeClient();
  const write = vi.spyOn(device, 'write');
  // Both the MTU request and reads fail here, and connecting must succeed all the same: the two
  // are optional.
  const requestMtu = vi.spyOn(device, 'requestMtu').mockRejectedValue('not supported');
  vi.spyOn(device, 'read').mockRejectedValue('not readable');
  const connections: unknown[] = [];
  // Each event is stored with the number of MTU requests made so far, which proves that the device
  // was announced only after the request.
  client.connectionInfoStream.listen((info) => connections.push([info, requestMtu.mock.calls.length]));

  expect(await after(300, client.connect(sighted(device)))).toEqual({ deviceId: 'D0:01' });
  // Characters 4 to 8 of the UUID are its 16-bit short form, such as fff3.
  expect(write.mock.calls.map(([to, bytes]) => [to.uuid.slice(4, 8), ...bytes])).toEqual([
    ['fff3', 7, 0, 5, 0, 0, 1, 1, 2],
  ]);
  // Vitest numbers calls across all mocks, so the two orders can be compared. Falling back to 0
  // makes the check fail if the MTU was never requested.
  expect(write.mock.invocationCallOrder[0]).toBeLessThan(requestMtu.mock.invocationCallOrder[0] ?? 0);
  expect(connections).toEqual([
    [null, 0],
    [{ deviceId: 'D0:01' }, 1],
  ]);
});

test('a command that the device refuses without response is written with response', async () => {
  const { client, device } = await connectedClient();
  const write = vi.spyOn(device, 'write');
  vi.spyOn(device, 'writeWithoutResponse').mockRejectedValue('not permitted');

  const frame = await client.startMeasure();
  expect(write).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ writable: true }), frame);

  // With both ways of writing refused, the caller gets the reason of the second attempt, not 'not
  // permitted'.
  write.mockRejectedValue('out of reach');
  await expect(client.stopMeasure()).rejects.toBe('out of reach');
});

test('frames are found however the notifications cut them', async () => {
  const { client, device } = await connectedClient();
  const codes: unknown[] = [];
  client.parsedFrameStream.listen(({ controlCode }) => codes.push(controlCode));
  const [one, two] = [controlFrame(1), controlFrame(2)];
  // The header stays intact and bytes 10 to 19 are zeroed, so only the checksum can reveal the
  // damage.
  const damaged = controlFrame(3).fill(0, 10, 20);

  // Each entry holds a name, the bytes, and the lengths of the notifications that carry them,
  // which add up to the whole stream: 20 + 20 + 23 = 63 for one frame. In the torn case a 63-byte
  // reading from the first header takes 30 bytes of the torn frame and 33 of the next, so the
  // parser has to look for a header again inside the bytes it rejected instead of skipping all 63.
  const streams: [string, number[], number[]][] = [
    ['split', [...one], [20, 20, 23]],
    ['joined', [...one, ...two], [126]],
    ['after noise', [0x12, 0x34, ...one], [65]],
    ['after a false header', [0x12, 0xaa, 0x34, ...one], [1, 40, 25]],
    ['after a damaged frame', [...damaged, ...one], [63, 63]],
    ['after a torn frame', [...two.slice(0, 30), ...one, ...two], [97, 59]],
  ];
  const heard: Record<string, unknown[]> = {};
  // One client hears all streams in turn, so bytes wrongly kept from one would disturb the next.
  for (const [name, stream, cuts] of streams) {
    codes.length = 0;
    for (const length of cuts) device.notify(Uint8Array.from(stream.splice(0, length)));
    await Promise.resolve();
    heard[name] = [...codes];
  }
  expect(heard).toEqual({
    split: [1],
    joined: [1, 2],
    'after noise': [1],
    'after a false header': [1],
    'after a damaged frame': [1],
    'after a torn frame': [1, 2],
  });
});

test('a failed set-up rejects with the reason and disconnects the device', async () => {
  const { client, device } = makeClient();
  const drop = vi.spyOn(device, 'disconnect');
  // Only the first lookup finds no characteristics. The link is already open by then, so the
  // client has to close it itself.
  const characteristics = vi.spyOn(device, 'characteristics').mockResolvedValueOnce([]);

  await expect(after(300, client.connect(sighted(device)))).rejects.toThrow('Unable to resolve RUZ BLE');
  expect(drop).toHaveBeenCalledOnce();
  await expect(client.startMeasure()).rejects.toThrow('BLE device is not connected');

  characteristics.mockRestore();
  // The same client connects again, so a failed set-up must leave no state behind that blocks the
  // next attempt.
  await after(300, client.connect(sighted(device)));
  expect(await client.enableDevice()).toHaveLength(63);
});

test('connecting to a device out of reach rejects and emits an error', async () => {
  const { client } = makeClient();
  const errors = errorsOf(client);
  await expect(after(300, client.connect({ id: 'gone', name: 'mv', rssi: 0 }))).rejects.toThrow('no device');
  expect(errors).toHaveLength(1);
});

test('a connection that Android reports as failed is tried once more, unless it was given up', async () => {
  const device = new SimulatedPulseDevice('D0:01', 'mv-1');
  const central = new SimulatedPulseDevices([device]);
  const client = new RuzBleClient(central);
  const error = new Error('Connection failed with status 133 (GATT_ERROR).');
  // Fails once and then falls through to the real method, so the second attempt succeeds.
  const connect = vi.spyOn(central, 'connect').mockRejectedValueOnce(error);
  await expect(after(1000, client.connect(sighted(device)))).resolves.toEqual({ deviceId: 'D0:01' });

  // `mockClear` forgets the calls but keeps the implementation, so the permanent rejection set
  // here still applies in the last part of the test.
  connect.mockClear().mockRejectedValue(error);
  await expect(after(1000, client.connect(sighted(device)))).rejects.toBe(error);
  expect(connect).toHaveBeenCalledTimes(2);

  connect.mockClear();
  client.connect(sighted(device)).catch(() => {});
  // By now the first attempt has failed and the client is waiting to retry. Disconnecting in this
  // pause has to cancel the retry, hence a single call.
  await time.advance(100);
  await after(1000, client.disconnect());
  expect(connect).toHaveBeenCalledOnce();
});

test.each(['disconnect', 'dispose'] as const)(
  '%s cancels a connection that is still being set up',
  async (end) => {
    const { client, device } = makeClient();
    const drop = vi.spyOn(device, 'disconnect');
    const errors = errorsOf(client);
    const connecting = client.connect(sighted(device));
    connecting.catch(() => {});
    // Connecting takes longer than 100 ms, so the call below lands in the middle of it.
    await time.advance(100);

    const ended = client[end]();
    // It rejects at once, although the phone is still connecting.
    await expect(connecting).rejects.toThrow('BLE connection was closed');
    await after(300, ended);
    // The link that the phone still completes has to be dropped, and a cancellation by the caller
    // is not reported on the error stream.
    expect(drop).toHaveBeenCalledOnce();
    expect(errors).toEqual([]);
  },
);

test('a second connection replaces the first, whatever state that is in', async () => {
  const other = new SimulatedPulseDevice('D0:02', 'mv-2');
  const { client, device } = makeClient(other);
  const first = client.connect(sighted(device));
  // Turning the first rejection into a string lets both outcomes be compared in one array.
  await expect(
    after(1000, Promise.all([client.connect(sighted(other)), first.catch(String)])),
  ).resolves.toEqual([{ deviceId: 'D0:02' }, 'Error: BLE connection was closed']);

  const frames = vi.fn();
  client.parsedFrameStream.listen(frames);
  // The replaced device may still send, but its frames must not pass for those of the new one.
  device.notify(controlFrame(1));
  await Promise.resolve();
  expect(frames).not.toHaveBeenCalled();
});

test('a lost link ends the connection and the measurement', async () => {
  const { client, device } = await connectedClient();
  device.notify(controlFrame(1));
  device.notify(waveFrame(0, 1, 1));
  // Listening starts after the frames, so the events contain only what the loss causes.
  const events: unknown[] = [];
  client.connectionInfoStream.listen((info) => events.push(info));
  client.measurementStateStream.listen(({ measurementId, stage }) => events.push([measurementId, stage]));

  await device.disconnect();
  // Long enough for the pending wave upload to end, had the loss not discarded it. The measurement
  // is reset to id 0 before the connection is reported as null, and no completion follows.
  await time.advance(5000);
  expect(events).toEqual([[0, 'idle'], null]);
  await expect(client.startMeasure()).rejects.toThrow('BLE device is not connected');
});

test('a disposed client refuses to work', async () => {
  const { client, device } = await connectedClient();
  await client.dispose();
  // Disposing twice has to be harmless.
  await client.dispose();
  await expect(client.startDiscovery()).rejects.toThrow('RuzBleClient has been disposed');
  await expect(client.connect(sighted(device))).rejects.toThrow('RuzBleClient has been disposed');
});
