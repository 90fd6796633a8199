import { autorun } from 'mobx';
import { expect, test, vi } from 'vitest';
import { clampDateParts, dateOf, partsOf, tapInRange } from '@/app/core/utils/days.ts';
import { shownTime } from '@/app/modules/pet_manager/data/shown_time';
import { time } from '../time.ts';

const march = (day: number) => new Date(2024, 2, day);

test('a tap starts a range, the next one completes it in either order', () => {
  const tap = (start: number, end: number, day: number) => {
    const range = tapInRange({ start: march(start), end: new Date(2024, 2, end, 15, 30) }, march(day));
    return [range.start.getDate(), range.end.getDate(), range.end.getHours()];
  };
  expect(tap(11, 15, 3)).toEqual([3, 3, 0]);
  expect(tap(3, 3, 8)).toEqual([3, 8, 0]);
  expect(tap(3, 3, 1)).toEqual([1, 3, 0]);
  expect(tap(3, 3, 3)).toEqual([3, 3, 0]);
});

test.each([
  ['31 February becomes 28 February', [2023, 2, 31, 0, 0], [2023, 2, 28, 0, 0]],
  ['in a leap year it becomes 29 February', [2024, 2, 31, 0, 0], [2024, 2, 29, 0, 0]],
  ['an earlier date becomes the first one', [2020, 1, 1, 0, 0], [2020, 5, 17, 9, 0]],
  ['a later date becomes the last one, to the minute', [2026, 12, 31, 23, 59], [2026, 3, 5, 9, 7]],
  ['any other date stays', [2025, 12, 31, 23, 59], [2025, 12, 31, 23, 59]],
])('the date picker keeps dates within its range: %s', (_, wanted, expected) => {
  const [year, month, day, hour, minute] = wanted as [number, number, number, number, number];
  const { parts } = clampDateParts(
    { year, month, day, hour, minute },
    new Date(2020, 4, 17, 9),
    new Date(2026, 2, 5, 9, 7),
  );
  expect(Object.values(partsOf(dateOf(parts)))).toEqual(expected);
});

test('times that were left open overnight are marked 昨天 when the resident comes back', async () => {
  const page = Object.assign(new EventTarget(), { hidden: false });
  vi.stubGlobal('document', page);
  time.stop(new Date(2026, 5, 1, 23, 50));
  const shown: string[] = [];
  const stop = autorun(() => shown.push(shownTime('2026-06-01 23:40:00')));
  await time.advance(8 * 3_600_000);
  page.dispatchEvent(new Event('visibilitychange'));
  page.dispatchEvent(new Event('visibilitychange'));
  stop();
  vi.unstubAllGlobals();
  expect(shown).toEqual(['23:40', '昨天 23:40']);
});
