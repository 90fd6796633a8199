import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import { LocationUtils } from '@/app/core/utils/location_utils';
import * as snackbar from '@/app/core/widgets/msg_snackbar';
import { LocationConstants, LocationInfoModel } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { TokenService } from '@/app/data/services/token_service';
import { clock, wait } from '@/platform/clock';
import { geolocation } from '@/platform/geolocation';
import { usePhone } from '../phone.ts';
import { time } from '../time.ts';

const seconds = 1000;
const minutes = 60 * seconds;
const chosen = new LocationInfoModel({ latitude: 31.2, longitude: 121.5, poiName: '外滩' });

let phone: ReturnType<typeof usePhone>;
let service: AppLocationService;
const pass = (ms: number) => time.advance(ms);

beforeEach(() => {
  time.stop();
  phone = usePhone();
  service = new AppLocationService();
});
afterEach(() => {
  vi.restoreAllMocks();
});

test('locates once for all who ask, and again only after five minutes', async () => {
  const places = Promise.all([service.ensureLocation(), service.ensureLocation({ forceRefresh: true })]);
  await pass(0);
  expect(service.isLocating).toBe(true);
  phone.measure();
  const [place, same] = await places;
  expect(place.poiName).toMatch(/^at 120.15\d+,30.29\d+$/);
  expect(same).toBe(place);
  expect(service.isLocating).toBe(false);

  await pass(4 * minutes);
  expect(await service.ensureLocation()).toBe(place);
  expect(phone.watches).toHaveLength(1);
  await pass(2 * minutes);
  service.ensureLocation();
  await pass(0);
  expect(phone.watches).toHaveLength(2);
  phone.measure();
  await pass(0);
  // The phone's clock is set back by a day.
  time.stop(clock.now() - 24 * 60 * minutes);
  service.ensureLocation();
  await pass(0);
  expect(phone.watches).toHaveLength(3);
});

test('takes the most accurate position of the first seconds, but no outdated one', async () => {
  const place = service.ensureLocation();
  await pass(0);
  phone.measure(30, { timestamp: clock.now() - 40 * seconds, latitude: 31 });
  phone.measure(10, { latitude: 0, longitude: 0 });
  phone.measure(200, { latitude: 32 });
  await pass(1 * seconds);
  phone.measure(120, { latitude: 33 });
  await pass(1 * seconds);
  phone.measure(150, { latitude: 34 });
  expect(service.isLocating).toBe(true);
  await pass(1 * seconds);
  expect((await place).poiName).toMatch(/,32\.99|,33\.00/);
});

test('starts with the last known position and refines it later', async () => {
  phone.remembered = phone.fix(4000, { latitude: 31, timestamp: clock.now() - 14 * minutes });
  expect((await service.ensureLocation()).poiName).toMatch(/,30\.99/);
  phone.measure(20);
  await pass(0);
  expect(service.location?.poiName).toMatch(/,30\.29/);

  phone.remembered = phone.fix(30, { timestamp: clock.now() - 20 * minutes });
  service.ensureLocation({ forceRefresh: true });
  await pass(0);
  expect(service.isLocating).toBe(true);
});

test('asks the map service once for the address of a phone that lies still', async () => {
  const { map: answer } = phone;
  const map = vi
    .spyOn(phone, 'map')
    .mockImplementation((request) => wait(seconds).then(() => answer(request)));
  phone.remembered = phone.fix(4000);
  const place = service.ensureLocation();
  await pass(0);
  phone.measure();
  await pass(2 * seconds);
  const { poiName, latitude } = await place;
  expect(poiName).toMatch(/^at 120/);
  phone.remembered = phone.fix(30, { latitude: 30.2932 });
  await pass(6 * minutes);
  expect(await service.ensureLocation()).toMatchObject({
    poiName,
    latitude: expect.closeTo(latitude + 0.0003),
  });
  expect(map).toHaveBeenCalledOnce();
});

test('a failed locate leaves the default place, and the next one tries again', async () => {
  service.updateFromDevice(chosen);
  phone.answers.location = 'denied';
  const place = await service.ensureLocation({ forceRefresh: true, requestPermission: false });
  expect(place.fullAddress).toBe('山东省威海市威海市');
  expect(service.hasFreshLocation).toBe(false);
  expect(phone.questions).toEqual([]);

  phone.answers.location = 'granted';
  service.didChangeAppLifecycleState(true);
  await pass(0);
  phone.measure();
  await pass(0);
  expect(service.hasFreshLocation).toBe(true);
});

test('shows why the phone cannot be located only with showPermissionMessage', async () => {
  const message = vi.spyOn(snackbar, 'msgSnackbar');
  phone.answers.location = 'denied';
  await service.locatePhone();
  expect(message).not.toHaveBeenCalled();
  await service.locatePhone({ showPermissionMessage: true });
  expect(message).toHaveBeenLastCalledWith('定位权限未授权');
  vi.mocked(geolocation.isOn).mockResolvedValue(false);
  await service.locatePhone({ showPermissionMessage: true });
  expect(message).toHaveBeenLastCalledWith('请先开启系统定位服务');
});

test('gives up when no position comes', async () => {
  const place = service.ensureLocation();
  await pass(20 * seconds);
  expect((await place).poiName).toBe('威海市');
  expect(phone.watches.every((watch) => watch.stopped)).toBe(true);
});

test('a place chosen by hand is not replaced by measured positions', async () => {
  phone.remembered = phone.fix();
  phone.map = async () => {
    await wait(2 * seconds);
    throw new Error('map service down');
  };
  const place = service.ensureLocation();
  await pass(0);
  service.updateLocation(chosen);
  // A forced refresh that joins the running request doesn't replace the choice either.
  const forced = service.ensureLocation({ forceRefresh: true });
  expect(await service.ensureLocation()).toBe(chosen);
  await pass(2 * seconds);
  expect(await place).toBe(chosen);
  expect(await forced).toBe(chosen);
  phone.measure();
  await pass(2 * seconds);
  service.updateFromDevice(new LocationInfoModel({ poiName: '家' }));
  expect(service.location).toBe(chosen);
});

test("a chosen place stays until the next choice, and choosing the phone's place follows the phone again", async () => {
  phone.remembered = phone.fix();
  for (const choice of [chosen, LocationConstants.noneLocation]) {
    service.updateLocation(choice);
    await pass(6 * minutes);
    expect(await service.ensureLocation({ forceRefresh: true })).toBe(choice);
  }
  // Without a real place, searches use the default one, but distances are not measured from it.
  for (const nowhere of [LocationConstants.noneLocation, new LocationInfoModel({ poiName: '外滩' })]) {
    service.updateLocation(nowhere);
    expect(service.currentLocation).toEqual(AppLocationService.defaultLocation);
    expect(service.knownLocation).toBeUndefined();
  }
  const offered = await service.locatePhone();
  // The position is refined while the resident still looks at the list.
  phone.measure(20, { latitude: 31 });
  await pass(0);
  service.updateLocation(offered as LocationInfoModel);
  await pass(6 * minutes);
  phone.remembered = phone.fix(30, { latitude: 32 });
  expect((await service.ensureLocation()).poiName).toMatch(/,31\.99|,32\.00/);
});

test('the next resident does not inherit a chosen place', async () => {
  const tokens = services.put(TokenService, new TokenService());
  tokens.token = 'token';
  await service.init();
  service.updateLocation(chosen);
  tokens.token = undefined;
  phone.remembered = phone.fix();
  expect((await service.ensureLocation()).poiName).toMatch(/^at 120/);
});

test("locatePhone returns the phone's place and leaves the chosen one alone", async () => {
  service.updateLocation(chosen);
  const here = service.locatePhone();
  await pass(0);
  phone.measure();
  expect((await here)?.poiName).toMatch(/^at 120/);
  expect(service.currentLocation).toBe(chosen);
  expect(await service.locatePhone()).toBe(await here);

  phone.answers.location = 'denied';
  await pass(6 * minutes);
  expect(await service.locatePhone()).toBeUndefined();
  expect(service.currentLocation).toBe(chosen);
});

test('where helpers are sent is measured: the phone may remember a place kilometres away', async () => {
  phone.remembered = phone.fix(3000, { latitude: 30.4 });
  const ask = () => service.locatePhone({ forceRefresh: true });
  const here = ask();
  await pass(0);
  phone.measure();
  expect((await here)?.latitude).toBeCloseTo(30.29, 1);

  const later = ask();
  // Other pages don't wait for it.
  expect((await service.ensureLocation()).latitude).toBeCloseTo(30.29, 1);
  await pass(20 * seconds);
  expect((await later)?.latitude).toBeCloseTo(30.4, 1);
});

test('whoever allows only a rough location learns how to change that, for a delivery and when signing in', async () => {
  const message = vi.spyOn(snackbar, 'msgSnackbar');
  const exact = LocationUtils.measurePosition();
  await pass(0);
  phone.measure();
  await exact;
  expect(message).not.toHaveBeenCalled();

  // Android repeats a stored position, and gives no new one for ten minutes.
  phone.remembered = phone.fix(2000);
  const rough = [service.locatePhone({ forceRefresh: true }), LocationUtils.measurePosition()];
  await pass(20 * seconds);
  expect(await Promise.all(rough)).toEqual([expect.anything(), undefined]);
  expect(message.mock.calls).toEqual(Array(2).fill([expect.stringContaining('精确位置')]));
});

test.each([
  ['does not answer', () => new Promise<never>(() => {})],
  [
    'finds no place there',
    async () => ({ status: 200, text: '{"status":"1","regeocode":{"formatted_address":[],"pois":[]}}' }),
  ],
])('keeps the position when the map service %s', async (_case, map) => {
  const { map: answer } = phone;
  phone.map = map;
  const place = service.ensureLocation();
  await pass(0);
  phone.measure();
  await pass(8 * seconds);
  expect(await place).toMatchObject({
    poiName: '当前位置',
    adCode: '',
    address: expect.stringMatching(/^120\.1/),
  });

  phone.map = answer;
  const named = service.locatePhone();
  await pass(0);
  phone.measure();
  expect((await named)?.poiName).toMatch(/^at 120/);
  expect(service.hasFreshLocation).toBe(true);
});
