import { expect, test, vi } from 'vitest';
import { AmapLocationService } from '@/app/core/libs/amap_location';
import { localTimeText } from '@/app/core/utils/common';
import { LocationUtils } from '@/app/core/utils/location_utils';
import { CharityActivityModel } from '@/app/data/models/community_activity';
import * as standing from '@/app/modules/community_life/measure_here';
import {
  CommunityActivitySigningInController,
  metresBetween,
} from '@/app/modules/community_life/sign_in/controllers/community_activity_signing_in_controller';
import { readSignInTime } from '@/app/modules/community_life/sign_in/sign_in_time';
import { entryOf } from '../entry_of.ts';
import { server, signIn, withServer, xiaoman } from '../stand_in.ts';

withServer();

test('reads the sign-in time in all four formats of the server', () => {
  const time = new Date(2026, 4, 1, 8, 30);
  for (const written of ['2026-05-01 08:30:00', time.getTime(), time.getTime() / 1000])
    expect(readSignInTime(written)).toEqual(time);
  expect(localTimeText(readSignInTime('8:30'))).toMatch(/ 08:30:00$/);
  for (const nothing of ['null', '', undefined]) expect(readSignInTime(nothing)).toBeUndefined();
});

test('metresBetween returns 1855 metres for one minute of latitude', () => {
  const point = { latitude: 37.5, longitude: 122.1 };
  expect(metresBetween(point, { ...point, latitude: 37.5 + 1 / 60 })).toBeCloseTo(1855.33, 1);
});

test.each([
  { status: 4, btnState: 1, expected: false },
  { status: 7, btnState: 4, expected: true },
  { status: 8, btnState: 4, expected: false },
  // Some activities come without `btnState`.
  { status: 4, expected: false },
])('isExpected is $expected for status $status and btnState $btnState', ({ expected, ...activity }) => {
  expect(CharityActivityModel.fromJson(activity).isExpected).toBe(expected);
});

test("an activity's place without coordinates is searched again once the resident's city is known", async () => {
  const { control } = server;
  signIn(xiaoman);
  control.next('community/front/activity/7', { envelope: { code: 200, data: { locationName: '喷泉广场' } } });
  const [here, there] = [
    { latitude: 37.5, longitude: 122.1 },
    { latitude: 30.2, longitude: 120.1 },
  ];
  vi.spyOn(standing, 'measureHere').mockResolvedValue(here);
  vi.spyOn(AmapLocationService, 'reverseGeocode').mockResolvedValue({ pois: { city: '威海市' } } as never);
  const search = async (_: string, __: number, { city = '' } = {}) => ({ pois: [city ? here : there] });
  vi.spyOn(AmapLocationService, 'searchPoi').mockImplementation(search as never);
  const page = new CommunityActivitySigningInController(entryOf({ activityId: '7' }));
  await page.activity.open();
  expect(page.target).toEqual(there);
  await page.loadCurrentLocation();
  expect([page.target, page.isInRange]).toEqual([here, true]);
});

test('residents can sign out of a charity activity where the phone has no position, as indoors', async () => {
  signIn(xiaoman);
  vi.spyOn(LocationUtils, 'measurePosition').mockResolvedValue(undefined);
  const path = 'community/front/orgActSign/orgActSignOut';
  server.control.next(path, { envelope: { code: 200, data: { status: 2 } } });
  const args = { activityId: '7', type: 'GY' };
  await new CommunityActivitySigningInController(entryOf(args, { isOpen: false })).signOut();
  expect(server.control.requestsTo(path)).toMatchObject([{ body: { userSignInLatitude: 'null' } }]);
});
