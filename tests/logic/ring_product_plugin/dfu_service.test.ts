/*
 * Drives the ring service through a scripted ring: tests emit connection and step events, set the
 * ring's replies and move a stopped clock, then compare the uploads and the calls that reached the
 * ring. `phone`, `dfu` and `tokens` are shared and are rebuilt before each test, with resident 1
 * signed in and the ring connected for member 0. Calling `start` again stands for a restart of the
 * app: a new service on the same scripted ring, which finds what the old one left in the
 * preferences.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import { DioHttp } from '@/app/core/utils/dio_http';
import { findBoundRing } from '@/app/data/models/health/bound_ring';
import { boundDevice } from '@/app/data/models/health/health_device_item';
import { ResponseModel } from '@/app/data/models/response_model';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { DfuService } from '@/app/data/services/dfu_service';
import { TokenService } from '@/app/data/services/token_service';
import { HealthRingBindController } from '@/app/modules/health/tools/device/controllers/health_ring_bind_controller';
import { clock } from '@/platform/clock';
import { preferences } from '@/platform/preferences';
import { RingProductPlugin } from '@/ring_product_plugin/ring_product_plugin';
import { BluetoothDevice } from '@/ring_product_plugin/ring_product_plugin_data_type';
import { ScriptedRing } from '@/ring_product_plugin/scripted_ring';
import { entryOf } from '../entry_of.ts';
import { time } from '../time.ts';

const minutes = 60_000;
/**
 * The spaces around the address are deliberate: uploads are expected to carry "AA:01" without
 * them.
 */
const deviceInfo = { macAddress: ' AA:01 ', deviceIdentifier: 'id-1', name: 'V8', rssiValue: -60 };
const device = BluetoothDevice.fromJson(deviceInfo);
/**
 * As an event, state 2 connects the ring. The tests expect both 0 and 1 to end the connection.
 */
const connected = { bluetoothStateChange: 2, deviceInfo };

let phone: ScriptedRing;
let dfu: DfuService;
let tokens: TokenService;
let printed: string[];
const post = vi.spyOn(DioHttp, 'post');
/**
 * The second argument of `post` holds the uploaded reading in `data`. Failed uploads are listed
 * too, as the spy records calls, not results.
 */
const uploads = () => post.mock.calls.map(([, options]) => options?.data);

const start = () => new DfuService(new RingProductPlugin(phone)).init();

beforeEach(async () => {
  time.stop();
  printed = [];
  vi.spyOn(console, 'debug').mockImplementation((line) => printed.push(line));
  post.mockReset().mockResolvedValue(ResponseModel.fromJson({ code: 200 }));
  tokens = services.put(TokenService, new TokenService());
  // Comes before the service starts and connects, because a ring belongs to the resident who
  // connected it.
  signIn(1);
  phone = new ScriptedRing();
  phone.replies.connectDevice = () => true;
  phone.replies.realTimeDataUpload = () => ({ code: 0, data: '' });
  dfu = await start();
  await dfu.connectDevice(device, { relativeId: 0 });
});

const signIn = (userId: number) => {
  tokens.userInfo = UserInfoModel.fromJson({ userId });
  tokens.token = `of ${userId}`;
};

/**
 * Replaces the readings that the scripted ring has by itself. In the tests below, type 2 is the
 * pulse, 3 the blood pressure and 4 the combined values. A type that is left out answers with an
 * empty list, not with an error.
 */
const records = (byType: Record<number, unknown[]>) => {
  phone.replies.queryDeviceHealthData = (type) => ({ code: 0, data: byType[Number(type)] ?? [] });
};

test('measures and uploads every ten minutes while the ring is connected', async () => {
  dfu.relativeId = 7;
  phone.emit(connected);
  phone.emit({ deviceRealStep: { step: 1200 } });
  await time.advance(5 * minutes);
  // The ring reports its connection again. This starts no second timer.
  phone.emit(connected);
  // One millisecond short of ten minutes since the first connection. If the second event had
  // restarted the timer, the upload would come after 15 minutes.
  await time.advance(5 * minutes - 1);
  expect(uploads()).toEqual([]);
  // Cleared so that the first six calls below are the measurements, not those made on connecting.
  phone.calls.length = 0;
  await time.advance(1);
  expect(phone.calls.slice(0, 6)).toEqual(
    [0, 1, 2, 3, 4, 5].map((kind) => ['appControlMeasureHealthData', [1, kind]]),
  );
  expect(post.mock.lastCall?.[0]).toBe('health/front/health/data/upload');
  expect(uploads()).toEqual([
    {
      imei: 'AA:01',
      relativeId: 7,
      startTime: expect.any(Number),
      heartRate: 72,
      oxygen: 98,
      dbp: 76,
      sbp: 118,
      bloodSugar: '5.6',
      temperature: '36.5',
      pedometer: '1200',
    },
  ]);
  await time.advance(10 * minutes);
  expect(uploads()).toHaveLength(2);

  phone.emit({ bluetoothStateChange: 1, deviceInfo });
  expect(dfu).toMatchObject({ isConnect: false, connectionStatusVisible: false, deviceBasicInfo: undefined });
  await time.advance(30 * minutes);
  expect(uploads()).toHaveLength(2);
  // Health values and the ring's address must not get into the debug output.
  expect(printed.filter((line) => /36\.5|118|1200|AA:01/.test(line))).toEqual([]);
});

test('measures as often if the ring is never connected for ten minutes, or the app never open', async () => {
  dfu.relativeId = 7;
  // The ring is connected for half a minute at a time, so the ten minutes have to go on across
  // disconnections. 25 minutes hold two full intervals.
  for (let minute = 0; minute < 25; minute++) {
    phone.emit(connected);
    await time.advance(minutes / 2);
    phone.emit({ bluetoothStateChange: 0 });
    await time.advance(minutes / 2);
  }
  expect(uploads()).toHaveLength(2);
  // The restart must not begin the ten minutes anew: half a minute of connection is enough for the
  // third upload.
  dfu = await start();
  phone.emit(connected);
  await time.advance(minutes / 2);
  expect(uploads()).toHaveLength(3);
});

test("a ring's next wearer doesn't get what it measured last on the former one", async () => {
  phone.emit(connected);
  await time.advance(10 * minutes);
  phone.emit({ bluetoothStateChange: 0 });
  await time.advance(60 * minutes);
  await dfu.connectDevice(device, { relativeId: 7 });
  phone.emit(connected);
  // An interval carried over from the former wearer would have run out during the 60 minutes and
  // cause an upload for member 7. The new wearer's own ten minutes aren't over yet, so the single
  // upload is the one for member 0.
  await time.advance(9 * minutes);
  expect(uploads()).toMatchObject([{ relativeId: 0 }]);
});

test("goes on measuring when the phone's clock is set back", async () => {
  phone.emit(connected);
  // The time of the last measurement now lies a day ahead. Waiting for ten minutes after it would
  // stop measuring for more than a day.
  time.stop(clock.now() - 24 * 60 * minutes);
  phone.emit(connected);
  await time.advance(minutes);
  expect(uploads()).toHaveLength(1);
});

test('uploads the readings that the ring has, and nothing if it has none', async () => {
  phone.emit(connected);
  records({});
  await dfu.getHealthData();
  expect(uploads()).toEqual([]);

  // Values that the ring doesn't have are sent as zero, three of them as text.
  const nothing = {
    startTime: 0,
    oxygen: 0,
    dbp: 0,
    sbp: 0,
    bloodSugar: '0',
    temperature: '0',
    pedometer: '0',
  };
  // Of two pulses the later one counts, which is 72. The broken entry of type 3 must not keep the
  // pulse from being uploaded.
  records({
    2: [
      { startTimeStamp: 1, heartRate: 60 },
      { startTimeStamp: 2, heartRate: 72 },
    ],
    3: ['broken'],
  });
  await dfu.getHealthData();
  expect(uploads()).toEqual([{ ...nothing, imei: 'AA:01', relativeId: 0, heartRate: 72 }]);

  // The last pulse is from hours before.
  const combined = { startTimeStamp: 9000, bloodOxygen: 97, respirationRate: 16, hrv: 45, cvrr: 0 };
  records({
    2: [{ startTimeStamp: 2, heartRate: 72 }],
    4: [{ ...combined, bloodGlucose: '5', temperature: '0.15' }],
  });
  await dfu.getHealthData();
  // The combined values from 9000 are the newest, and the pulse from 2 is too old to be sent with
  // them, so it becomes 0. A temperature of 0.15 is not taken for a reading either.
  expect(uploads()[1]).toMatchObject({ startTime: 9000, heartRate: 0, bloodSugar: '5.0', temperature: '0' });
  // Since then, the ring has only measured the pulse.
  records({
    2: [{ startTimeStamp: 18_000, heartRate: 58 }],
    4: [{ ...combined, bloodGlucose: '5', temperature: '0.15' }],
  });
  await dfu.getHealthData();
  // Now it is the other way round: the pulse from 18,000 is sent, and the oxygen from 9000 is left
  // out.
  expect(uploads()[2]).toMatchObject({ startTime: 18_000, heartRate: 58, oxygen: 0 });
});

test("an unchanged reading is uploaded once, and yesterday's steps don't count for today", async () => {
  phone.emit(connected);
  phone.emit({ deviceRealStep: { step: 1200 } });
  records({ 2: [{ startTimeStamp: 5, heartRate: 72 }] });
  // A day has 144 intervals of ten minutes, but the reading stays the same. Together with the one
  // after the restart, they must give a single upload.
  await time.advance(24 * 60 * minutes);
  dfu = await start();
  phone.emit(connected);
  await dfu.getHealthData();
  expect(uploads()).toMatchObject([{ heartRate: 72, pedometer: '1200' }]);
  records({ 2: [{ startTimeStamp: 6, heartRate: 60 }] });
  await dfu.getHealthData();
  // The new pulse causes an upload, but the 1200 steps were reported a day earlier and count as 0.
  expect(uploads()[1]).toMatchObject({ heartRate: 60, pedometer: '0' });
});

test('steps are kept after a short disconnection or a restart, but not for another ring', async () => {
  const other = { ...deviceInfo, macAddress: 'BB:02' };
  phone.emit(connected);
  phone.emit({ deviceRealStep: { step: 1200 } });
  // The first round reconnects the same ring, the second does so after a restart, and the third
  // brings a ring with another address, which must start at 0 steps.
  for (const ring of [deviceInfo, deviceInfo, other]) {
    phone.emit({ bluetoothStateChange: 0 });
    phone.emit({ ...connected, deviceInfo: ring });
    await dfu.getHealthData();
    await time.advance(1000);
    dfu = await start();
  }
  expect(uploads()).toMatchObject([{ pedometer: '1200' }, { pedometer: '1200' }, { pedometer: '0' }]);
});

test('a ring that is passed on leaves the readings of its former wearer behind', async () => {
  const bloodPressure = {
    startTimeStamp: 5,
    systolicBloodPressure: 168,
    diastolicBloodPressure: 99,
    mode: 0,
  };
  // Hours after the last pulse, the ring still measured the oxygen.
  const combined = {
    startTimeStamp: 9000,
    bloodOxygen: 97,
    respirationRate: 16,
    hrv: 45,
    cvrr: 0,
    bloodGlucose: '5',
    temperature: '0.15',
  };
  const former = { 3: [bloodPressure], 4: [combined] };
  records({ ...former, 2: [{ startTimeStamp: 5, heartRate: 112 }] });
  // The function tells whether a ring was unbound. Answering true releases this one, so the next
  // connection is a handover.
  dfu.releaseUnbound(() => true);
  await dfu.connectDevice(device, { relativeId: 7, isNew: true });
  phone.emit(connected);
  await time.advance(1000);
  await dfu.getHealthData();
  // All that the ring holds was measured before the handover.
  expect(uploads()).toEqual([]);
  // The new pulse is just 60 later than the combined values, close enough to be sent with them.
  // They must be left out because they are the former wearer's, not because of their age.
  records({ ...former, 2: [{ startTimeStamp: 9060, heartRate: 61 }] });
  await dfu.getHealthData();
  expect(uploads()).toMatchObject([{ relativeId: 7, heartRate: 61, sbp: 0, oxygen: 0 }]);
});

test.each([
  ['has gone', { bluetoothStateChange: 0 }],
  ['was replaced by another', { ...connected, deviceInfo: { ...deviceInfo, macAddress: 'BB:02' } }],
])('drops the readings of a ring that %s while they were read', async (_, event) => {
  phone.emit(connected);
  // Not awaited, so the event arrives while the ring is being read. What comes back then belongs
  // to a ring that is no longer the connected one.
  const reading = dfu.getHealthData();
  phone.emit(event);
  await reading;
  expect(uploads()).toEqual([]);
});

test('measuring goes on after a failed upload, and after a sign-out once the same resident signs in', async () => {
  phone.emit(connected);
  post.mockRejectedValueOnce(new Error('温馨提示:请求失败'));
  await time.advance(20 * minutes);
  // The failed upload after ten minutes counts as a call, and the one after 20 shows that the
  // timer went on.
  expect(uploads()).toHaveLength(2);
  await tokens.removeToken();
  // Nobody is signed in, so the ring's event must not start the measuring again.
  phone.emit(connected);
  await time.advance(20 * minutes);
  expect(uploads()).toHaveLength(2);
  signIn(1);
  await time.advance(3000);
  // Signing in makes the service look for the ring and connect it without a tap by the resident.
  expect(phone.calls.slice(-2)).toEqual([
    ['scanDevice', 3],
    ['connectDevice', 'id-1'],
  ]);
  phone.emit(connected);
  await time.advance(10 * minutes);
  expect(uploads()).toHaveLength(3);
});

test('readings go to the member whose ring was connected last, also after a restart', async () => {
  await dfu.connectDevice(device, { relativeId: 7 });
  // The attempt for member 8 fails, so the readings must stay with member 7, in the preferences as
  // well.
  phone.replies.connectDevice = () => false;
  await dfu.connectDevice(device, { relativeId: 8, suppressFailureToast: true });
  dfu = await start();
  phone.emit(connected);
  await dfu.getHealthData();
  expect(uploads()).toMatchObject([{ relativeId: 7 }]);
  dfu.relativeId = -3;
  expect(preferences.get('dfu_relative_id')).toBe('0');
});

test('a ring that stays connected while the app restarts goes on measuring', async () => {
  phone.emit(connected);
  time.stop();
  // No connection event follows the restart, so the service has to find out by itself that the
  // ring is still linked.
  dfu = await start();
  await time.advance(10 * minutes);
  expect(uploads()).toMatchObject([{ imei: 'AA:01' }]);
});

test('the next resident gets no readings of the ring until they connect it themselves', async () => {
  phone.emit(connected);
  const reading = dfu.getHealthData();
  // Clearing the token disconnects the ring at once: the checks below run without waiting. The
  // reading that is under way finishes after resident 2 has signed in and must not be uploaded for
  // them.
  tokens.token = undefined;
  expect(phone.calls.at(-1)).toEqual(['disconnectDevice', '']);
  expect(dfu.isConnect).toBe(false);
  signIn(2);
  await reading;
  phone.emit(connected);
  expect(dfu.isConnect).toBe(false);

  // The app ended before it could disconnect the ring of the previous resident.
  await preferences.set('dfu_owner_id', '1');
  dfu = await start();
  phone.emit(connected);
  await time.advance(20 * minutes);
  expect(dfu.isConnect).toBe(false);
  expect(uploads()).toEqual([]);

  // Connecting the ring themselves makes it the resident's own, and its readings are uploaded from
  // here on.
  await dfu.connectDevice(device, { relativeId: 0 });
  phone.emit(connected);
  await dfu.getHealthData();
  expect(uploads()).toMatchObject([{ relativeId: 0 }]);
});

test.each([
  ['a restart', async () => (dfu = await start())],
  ['a new sign-in', () => tokens.removeToken().then(() => signIn(1))],
])("%s forgets a ring that has not been bound, as it may be a neighbour's", async (_, interrupt) => {
  for (const isBound of [false, true]) {
    await dfu.connectDevice(device, { relativeId: 7, isNew: true });
    // Without this call the ring counts as tried out, not bound, and is forgotten on the
    // interruption.
    if (isBound) dfu.keepOwner();
    await interrupt();
    phone.emit(connected);
    expect(dfu.isConnect).toBe(isBound);
  }
});

test("a ring that was unbound while out of reach isn't used when it comes back, but any other is", async () => {
  phone.emit(connected);
  // "BB:02" is another ring's address, so this one stays in use. "id-1" matches it by its
  // identifier and releases it, which is why that case comes last.
  for (const [unbound, isMeasuring] of [['BB:02', true] as const, ['id-1', false] as const]) {
    phone.emit({ bluetoothStateChange: 0 });
    dfu = await start();
    dfu.releaseUnbound((rings) => findBoundRing(rings, boundDevice({ deviceCode: unbound })) !== undefined);
    phone.emit(connected);
    expect(dfu.isConnect).toBe(isMeasuring);
  }
});

test("a ring that can't be connected doesn't replace the bound one, which is connected again", async () => {
  services.put(DfuService, dfu);
  // Stands for a ring that gives no answer, where the attempt neither succeeds nor fails.
  const never = new Promise(() => {});
  for (const answer of [false, never]) {
    phone.emit(connected);
    phone.emit({ bluetoothStateChange: 0 });
    phone.calls.length = 0;
    // The bound ring accepts at once, while the new one refuses in the first round and stays
    // silent in the second.
    phone.replies.connectDevice = (ring) => ring === 'id-1' || answer;
    const page = new HealthRingBindController(entryOf());
    page.bindDfuDevice({ ...device, deviceIdentifier: 'id-2' });
    await time.advance(20_000);
    // The resident may try the new ring again.
    expect(phone.calls).not.toContainEqual(['connectDevice', 'id-1']);
    // Leaving the page ends the attempt, and the bound ring is connected again within three
    // seconds.
    page.onClose();
    await time.advance(3000);
    expect(phone.calls.at(-1)).toEqual(['connectDevice', 'id-1']);
  }
  // The bound ring must be known both to the running service and, through the preferences, to a
  // restarted one.
  for (const restart of [() => dfu, start]) {
    dfu = await restart();
    phone.emit(connected);
    expect(dfu.isConnect).toBe(true);
  }
});

test('a cancelled connection that succeeds late is disconnected', async () => {
  let link = (_: boolean) => {};
  // Keeps the resolver, so that the test decides when the ring answers.
  phone.replies.connectDevice = () => new Promise((resolve) => (link = resolve));
  const late = dfu.connectDevice({ ...device, deviceIdentifier: 'id-2' }, { relativeId: 8 });
  phone.replies.disconnectDevice = () => false;
  // Cancels the attempt that is still waiting. The ring refuses to disconnect, so it may link up
  // all the same, as the event below shows.
  await dfu.disconnectDevice();
  phone.calls.length = 0;
  phone.emit({ ...connected, deviceInfo: { ...deviceInfo, deviceIdentifier: 'id-2' } });
  link(true);
  // The late success counts as a failure for the caller. The ring is disconnected again, and
  // member 8 does not replace member 0.
  expect(await late).toBe(false);
  expect(phone.calls).toContainEqual(['disconnectDevice', '']);
  expect(dfu).toMatchObject({ isConnect: false, relativeId: 0 });
});

// State 1 leaves `isConnect` as it was, whereas 0 clears it and 2 sets it. The state itself is
// returned unchanged.
test.each([
  { state: 0, before: true, after: false },
  { state: 1, before: true, after: true },
  { state: 1, before: false, after: false },
  { state: 2, before: false, after: true },
])('link state $state changes isConnect from $before to $after', async ({ state, before, after }) => {
  dfu.isConnect = before;
  phone.replies.getBluetoothState = () => state;
  expect(await dfu.getConnectState()).toBe(state);
  expect(dfu.isConnect).toBe(after);
});

test('the connection label disappears on disconnecting, and comes back when that fails', async () => {
  phone.emit(connected);
  await time.advance(400);
  expect(dfu.deviceBasicInfo?.batteryPower).toBe(82);
  phone.replies.disconnectDevice = () => false;
  // Not awaited, because the label has to disappear before the ring answers.
  const refused = dfu.disconnectDevice();
  expect(dfu.connectionStatusVisible).toBe(false);
  await refused;
  expect(dfu.connectionStatusVisible).toBe(true);

  phone.replies.disconnectDevice = () => Promise.reject(new Error('link lost'));
  // The error reaches the caller, but the label must come back first, as the ring is still
  // connected.
  await expect(dfu.disconnectDevice()).rejects.toThrow();
  expect(dfu.connectionStatusVisible).toBe(true);

  phone.replies.disconnectDevice = () => true;
  await dfu.disconnectDevice();
  expect(dfu).toMatchObject({ isConnect: false, connectionStatusVisible: false, deviceBasicInfo: undefined });
});

// `undefined` keeps a missing plugin apart from `false`, which is what a connection attempt that
// failed returns.
test('without a ring plugin on the phone, every operation returns undefined', async () => {
  const alone = await new DfuService().init();
  expect(alone.pluginAvailable).toBe(false);
  expect(await alone.scanDevice()).toBeUndefined();
  expect(await alone.getConnectState()).toBeUndefined();
  expect(await alone.connectDevice(device, { relativeId: 7 })).toBeUndefined();
});
