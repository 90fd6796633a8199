import { expect, test } from 'vitest';
import { HomeServiceWorkTimeModel } from '@/app/data/models/home_service_models';
import { startTimes, workDays } from '@/app/modules/local_mall/controllers/service_times';

// 6 May 2026 is a Wednesday.
const at = (time: string) => new Date(`2026-05-06T${time}`);
const wednesday = at('00:00');

test.each([
  ['10:10', ['9:00-18:00'], '10:30', ['10:30', '11:00'], ['11:30', '17:30']],
  ['10:00:40', ['9:00-18:00'], '10:00', ['10:00', '10:30'], ['11:00', '17:30']],
  // No visit starts before the opening time, or too close to the closing time.
  ['07:20', ['9:45-12:30', '14:00-15:00'], '7:30', [], ['10:00', '14:30']],
  ['07:20', ['09:30-10:00'], '7:30', [], ['9:30', '9:30']],
  ['22:40', ['9:00-18:00'], '23:00', [], [undefined, undefined]],
])('at %s, with work at %j, %s is the first time shown', (now, timeList, first, soon, [from, until]) => {
  const work = [HomeServiceWorkTimeModel.fromJson({ day: 3, type: 0, timeList })];
  const times = startTimes(wednesday, work, at(now));
  const those = (state: string) => times.filter((one) => one.state === state).map(({ time }) => time);
  expect(times[0]?.time).toBe(first);
  expect(those('tooSoon')).toEqual(soon);
  expect([those('free')[0], those('free').at(-1)]).toEqual([from, until]);
});

test('the next sixty days are offered, except for days off', () => {
  const work = [
    HomeServiceWorkTimeModel.fromJson({ day: 7, type: 1 }),
    HomeServiceWorkTimeModel.fromJson({ day: 3, timeRange: '9:00-10:00' }),
  ];
  const days = workDays(work, at('23:50'));
  expect(days[0]).toEqual(wednesday);
  expect(days.at(-1)).toEqual(new Date('2026-07-04T00:00'));
  expect(days.some((day) => day.getDay() === 0)).toBe(false);
  // A week later, no time of that Wednesday has passed yet.
  expect(startTimes(days[6] as Date, work, at('23:50')).filter(({ state }) => state === 'free')).toHaveLength(
    2,
  );
});
