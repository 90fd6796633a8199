import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import * as snackbar from '@/app/core/widgets/msg_snackbar';
import { PlacePicker } from '@/app/core/widgets/place_picker';
import { LocationConstants, LocationInfoModel } from '@/app/data/models/location_info_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { geolocation } from '@/platform/geolocation';
import { usePhone } from '../phone.ts';
import { time } from '../time.ts';

const second = 1000;
const given = new LocationInfoModel({ latitude: 30.2, longitude: 120.1, poiName: '公园', adCode: '330105' });

let phone: ReturnType<typeof usePhone>;
let searches: { words: string; answer: (reply: object) => void }[];
const pass = (ms: number) => time.advance(ms);
const names = (picker: PlacePicker) => picker.places.map(picker.nameOf);
const found = (name: string) => ({ status: '1', pois: [{ name, location: '120.3,30.3', adcode: '330105' }] });

beforeEach(() => {
  time.stop();
  phone = usePhone();
  phone.remembered = phone.fix();
  services.put(AppLocationService, new AppLocationService());
  searches = [];
  const address = phone.map;
  phone.map = (request) => {
    const words = new URL(request.url).searchParams.get('keywords');
    if (!words) return address(request);
    return new Promise((resolve) => {
      searches.push({ words, answer: (reply) => resolve({ status: 200, text: JSON.stringify(reply) }) });
    });
  };
});
afterEach(() => {
  vi.restoreAllMocks();
});

test("offers no place, the phone's place and the last chosen one, which stays selected", async () => {
  const picker = new PlacePicker(given);
  await picker.onOpen();
  expect(names(picker)).toEqual(['不展示位置', expect.stringMatching(/^当前位置（at .+）$/), '公园']);
  expect(picker.places.map(picker.isSelected)).toEqual([false, false, true]);

  // The phone's own place, measured some metres away.
  const earlier = new LocationInfoModel({ ...picker.phone, latitude: 30.2001 });
  const again = new PlacePicker(earlier);
  await again.onOpen();
  expect(again.places.map(again.isSelected)).toEqual([false, true]);

  const none = new PlacePicker(LocationConstants.noneLocation);
  expect(none.places.map(none.isSelected)).toEqual([true]);
  expect(new PlacePicker().places.some(new PlacePicker().isSelected)).toBe(false);
  // For a delivery, 不展示位置 is not offered.
  expect(names(new PlacePicker(given, true))).toEqual(['公园']);
});

test('searches a second after the last letter, and drops answers to earlier words', async () => {
  const picker = new PlacePicker();
  for (const text of ['澄', '澄屿', '澄屿花']) {
    picker.keyword.text = text;
    await pass(0.4 * second);
  }
  await pass(0.6 * second);
  expect(searches.map(({ words }) => words)).toEqual(['澄屿花']);
  picker.keyword.text = '公园';
  picker.search();
  searches[1]?.answer(found('澄屿公园'));
  await pass(0);
  searches[0]?.answer(found('澄屿花园'));
  await pass(second);
  expect(names(picker)).toEqual(['澄屿公园']);
  expect(searches).toHaveLength(2);

  picker.search();
  picker.keyword.clear();
  searches[2]?.answer(found('澄屿公园'));
  await pass(second);
  expect(names(picker)).toEqual(['不展示位置']);
  expect(picker.isLoading).toBe(false);
});

test('finds the estate in the own city, although others have one of that name, and places elsewhere', async () => {
  AppLocationService.to.updateFromDevice(new LocationInfoModel({ ...given, city: '威海市' }));
  // For names that several cities have, the map service finds nothing without a city.
  const places: Record<string, string[]> = {
    威海市: ['阳光花园(南门)', '阳光花园超市', '老北京'],
    '': ['北京站', '杭州阳光花园'],
  };
  phone.map = async ({ url }) => {
    const { keywords = '', city = '' } = Object.fromEntries(new URL(url).searchParams);
    const found = places[city]?.filter((name) => name.includes(keywords)) ?? [];
    const pois = found.map((name) => ({
      name,
      cityname: city || `${name.slice(0, 2)}市`,
      address: '文化路1号',
    }));
    return { status: 200, text: JSON.stringify({ status: '1', pois }) };
  };
  const find = async (words: string) => {
    const picker = new PlacePicker();
    picker.keyword.text = words;
    picker.search();
    await pass(0);
    return picker.places.map((place) => `${place.poiName}: ${picker.addressOf(place)}`);
  };
  expect(await find('阳光花园')).toEqual(['阳光花园(南门): 文化路1号', '阳光花园超市: 文化路1号']);
  expect(await find('杭州阳光花园')).toEqual(['杭州阳光花园: 杭州市文化路1号杭州阳光花园']);
  expect(await find('北京')).toEqual(['北京站: 北京市文化路1号北京站', '老北京: 文化路1号']);
});

test('for a delivery, the current location is where the phone is now, not where it was', async () => {
  phone.remembered = phone.fix(3000, { latitude: 30.4 });
  const picker = new PlacePicker(undefined, true);
  const opened = picker.onOpen();
  await pass(0);
  phone.measure();
  await opened;
  expect(picker.phone?.latitude).toBeCloseTo(30.29, 1);
});

test('without an address, the current location is not offered for a delivery', async () => {
  phone.map = async () => ({ status: 503, text: '' });
  const offered = async (isNeeded: boolean) => {
    const picker = new PlacePicker(undefined, isNeeded);
    const opened = picker.onOpen();
    await pass(0);
    phone.measure();
    await opened;
    return names(picker);
  };
  expect(await offered(false)).toEqual(['不展示位置', '当前位置']);
  expect(await offered(true)).toEqual([]);
});

test('says why a search failed and tries again', async () => {
  const picker = new PlacePicker();
  picker.keyword.text = '公园';
  picker.search();
  searches[0]?.answer({ status: '0', info: '服务繁忙' });
  await pass(0);
  expect(picker.error).toBe('服务繁忙');
  picker.search();
  expect(picker.error).toBe('');
  searches[1]?.answer({ status: '1', pois: [] });
  await pass(0);
  expect(picker.places).toEqual([]);
});

test('while the location service is off, asks to switch it on and not for the permission', async () => {
  phone.answers.location = 'prompt';
  vi.mocked(geolocation.isOn).mockResolvedValue(false);
  const message = vi.spyOn(snackbar, 'msgSnackbar');
  const picker = new PlacePicker();
  await picker.onOpen();
  await picker.onLocateTap();
  expect(message.mock.calls).toEqual([['请先开启系统定位服务']]);
});
