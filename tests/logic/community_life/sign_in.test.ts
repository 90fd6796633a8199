import { expect, test } from 'vitest';
import { localTimeText } from '@/app/core/utils/common';
import { CharityActivityModel } from '@/app/data/models/community_activity';
import { metresBetween } from '@/app/modules/community_life/sign_in/controllers/community_activity_signing_in_controller';
import { readSignInTime } from '@/app/modules/community_life/sign_in/sign_in_time';

test('the server writes the time of a sign-in in four ways', () => {
  const time = new Date(2026, 4, 1, 8, 30);
  for (const written of ['2026-05-01 08:30:00', time.getTime(), time.getTime() / 1000])
    expect(readSignInTime(written)).toEqual(time);
  expect(localTimeText(readSignInTime('8:30'))).toMatch(/ 08:30:00$/);
  for (const nothing of ['null', '', undefined]) expect(readSignInTime(nothing)).toBeUndefined();
});

test('a minute of latitude is 1855 metres on the sphere of the sign-in', () => {
  const point = { latitude: 37.5, longitude: 122.1 };
  expect(metresBetween(point, { ...point, latitude: 37.5 + 1 / 60 })).toBeCloseTo(1855.33, 1);
});

test.each([
  { status: 4, btnState: 1, expected: false },
  { status: 7, btnState: 4, expected: true },
  { status: 8, btnState: 4, expected: false },
  // Some activities come without it.
  { status: 4, expected: false },
])('an activity knows who takes part: $status, $btnState', ({ expected, ...activity }) => {
  expect(CharityActivityModel.fromJson(activity).isExpected).toBe(expected);
});
