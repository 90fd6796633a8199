import { afterEach, beforeEach, expect, type MockInstance, test, vi } from 'vitest';
import { services } from '@/app/core/services';
import { DioHttp } from '@/app/core/utils/dio_http';
import { ResponseModel } from '@/app/data/models/response_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { LocationReportService } from '@/app/data/services/location_report_service';
import { TokenService } from '@/app/data/services/token_service';
import * as lifecycle from '@/platform/app_lifecycle';
import { clock } from '@/platform/clock';
import { type PermissionAnswer, permissions } from '@/platform/permissions';
import { preferences } from '@/platform/preferences';
import { usePhone } from '../phone.ts';
import { time } from '../time.ts';

const seconds = 1000;
const minutes = 60 * seconds;

let phone: ReturnType<typeof usePhone>;
let tokens: TokenService;
let appLocation: AppLocationService;
let service: LocationReportService;
let printed: string[];
let post: MockInstance<typeof DioHttp.post>;
const pass = (ms: number) => time.advance(ms);

/** The minutes after the start at which reports were sent; -1 for each that failed. */
let reports: number[];

beforeEach(async () => {
  time.stop(new Date(2026, 2, 5, 9, 7, 3));
  const start = clock.now();
  reports = [];
  phone = usePhone();
  phone.current = phone.fix();
  printed = [];
  vi.spyOn(console, 'debug').mockImplementation((line) => printed.push(line));
  post = vi.spyOn(DioHttp, 'post').mockImplementation(async () => {
    reports.push((clock.now() - start) / minutes);
    return ResponseModel.fromJson({ code: 200 });
  });
  await preferences.set('location_purpose_consent_v2', 'true');
  await preferences.set('app_stable_device_id', 'phone-1');
  tokens = services.put(TokenService, new TokenService());
  appLocation = new AppLocationService();
  service = new LocationReportService(appLocation);
  await service.init();
});
afterEach(() => {
  service.stop();
  vi.restoreAllMocks();
});

test('reports at once after the sign-in and then every ten minutes, until the sign-out', async () => {
  await pass(minutes);
  expect(reports).toEqual([]);
  tokens.token = 'token';
  await pass(0);
  expect(reports).toEqual([1]);
  expect(post.mock.lastCall).toEqual([
    'community/ymPush/location/report',
    {
      data: {
        deviceId: 'phone-1',
        latitude: appLocation.location?.latitude,
        longitude: appLocation.location?.longitude,
        platform: 1,
        appCode: 1,
        locTime: '2026-03-05 09:08:03',
      },
    },
  ]);
  for (let minute = 0; minute < 25; minute++) {
    phone.measure();
    await pass(minutes);
  }
  expect(reports).toEqual([1, 11, 21]);
  // The phone's clock is set back by a day.
  time.stop(clock.now() - 24 * 60 * minutes);
  phone.measure();
  await pass(11 * minutes);
  expect(reports).toHaveLength(5);
  tokens.token = undefined;
  await pass(30 * minutes);
  expect(reports).toHaveLength(5);
  expect(phone.watches.every((watch) => watch.stopped)).toBe(true);
});

test('waits a minute after a failed report, and twice as long after each further one', async () => {
  const down = async () => {
    reports.push(-1);
    throw new Error('down');
  };
  post.mockImplementationOnce(down);
  tokens.token = 'token';
  await pass(59 * seconds);
  phone.measure();
  expect(reports).toEqual([-1]);
  await pass(1 * seconds);
  expect(reports).toEqual([-1, 1]);
  post.mockImplementationOnce(down).mockImplementationOnce(down);
  await pass(13 * minutes);
  expect(reports).toEqual([-1, 1, -1, -1, 14]);
});

test('reports in the background with permission, otherwise once the app is in the foreground again', async () => {
  phone.answers.location_background = 'granted';
  tokens.token = 'token';
  await pass(0);
  vi.spyOn(lifecycle, 'isInForeground').mockReturnValue(false);
  await service.didChangeAppLifecycleState(false);
  await pass(10 * minutes);
  phone.measure();
  await pass(0);
  expect(reports).toEqual([0, 10]);

  phone.answers.location_background = 'denied';
  await pass(20 * minutes);
  phone.measure();
  expect(reports).toEqual([0, 10]);
  vi.mocked(lifecycle.isInForeground).mockReturnValue(true);
  await service.didChangeAppLifecycleState(true);
  await pass(0);
  expect(reports).toEqual([0, 10, 30]);
});

test('does not start when the resident was signed out during the permission request', async () => {
  phone.answers.location = 'denied';
  let answer = (_: PermissionAnswer) => {};
  vi.mocked(permissions.request).mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  tokens.token = 'expired';
  await pass(0);
  tokens.token = undefined;
  phone.answers.location = 'granted';
  answer('granted');
  await pass(minutes);
  expect(reports).toEqual([]);
  expect(phone.watches).toEqual([]);
});

test('starts again a minute after the stream of positions has failed', async () => {
  tokens.token = 'token';
  await pass(0);
  phone.watches[0]?.fail(new Error('gone'));
  await pass(59 * seconds);
  expect(phone.watches).toHaveLength(1);
  await pass(1 * seconds);
  expect(phone.watches.map(({ stopped }) => stopped)).toEqual([true, false]);
  await pass(10 * minutes);
  expect(reports).toEqual([0, 10]);
});

test('logs what happened, but never the position of the resident', async () => {
  tokens.token = 'token';
  await pass(0);
  phone.current = undefined;
  await pass(10 * minutes);
  expect(reports).toHaveLength(2);
  expect(printed.join('\n')).toContain('reported');
  expect(printed.join('\n')).not.toMatch(/30\.29|120\.1/);
});
