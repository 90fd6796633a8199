import { expect, test } from 'vitest';
import { ActivityModel } from '@/app/data/models/activity_model';
import { PropertyPaymentItem } from '@/app/data/models/property_payment';

test.each([
  [
    'a list',
    {
      activityName: '野餐',
      activityState: '7',
      activityAddress: '滨河路18号',
      activityAddressDetail: '澄屿公园',
      province: '山东省',
      joinNum: 5,
      checkNum: 12,
      activityTypeId: 3,
      pathList: 'a.webp, b.webp,',
      activityStartTime: '2026-05-01 09:30:00',
      activityEndTime: '2026-05-01 11:00:00',
    },
    {
      people: '5',
      signedUpNum: 12,
      typeName: '',
      typeText: '3',
      pathListList: ['a.webp', 'b.webp'],
      hoursText: '09:30-11:00',
    },
  ],
  [
    'its own page',
    {
      activityName: '春日野餐',
      title: '野餐',
      activityContent: '带上垫子',
      content: '',
      status: 7,
      images: ['a,1.webp'],
      locationName: '山东省 - 威海市',
      locationDetail: '滨河路18号',
      activityMode: 1,
      hasOnlineActivity: '1',
      onLineNum: 12,
      regCount: 9,
      realHelp: 3,
      startTime: '2026-05-01T09:30:00',
    },
    {
      people: '12',
      signedUpNum: 9,
      activityContent: '带上垫子',
      typeText: '线上活动',
      pathListList: ['a,1.webp'],
      hoursText: '09:30---',
    },
  ],
])('reads an activity from the reply for %s', (_, json, more) => {
  const activity = ActivityModel.fromJson(json);
  expect(activity).toMatchObject({
    displayName: '野餐',
    stateText: '进行中',
    dayText: '2026-05-01',
    ...more,
  });
  expect(activity.address).toContain('山东省');
  expect(activity.address).toContain('滨河路18号');
});

test.each([
  ['2026-03', { year: 2026, month: 3 }, true],
  ['2026-3', { month: 3 }, true],
  ['2026', { year: 2026 }, true],
  ['2026', { year: 2026, month: 3 }, false],
  ['三月', { month: 3 }, false],
  ['三月', {}, true],
])('a bill of %s belongs to %o: %s', (billingPeriod, time, belongs) =>
  expect(PropertyPaymentItem.fromJson({ billingPeriod }).isOf(time)).toBe(belongs),
);
