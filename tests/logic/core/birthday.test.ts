import { beforeEach, expect, test } from 'vitest';
import { BaZiUtil } from '@/app/core/utils/ba_zi_util';
import { normalizeBirthdayText } from '@/app/core/utils/birthday_parser';
import { time } from '../time.ts';

beforeEach(() => {
  time.stop(new Date(2026, 11, 22, 8));
});

test.each([
  ['出生日期 1990年05月03号。', '1990-05-03'],
  ['一九九零年五月三日', '1990-05-03'],
  ['九零年五月三号', '1990-05-03'],
  ['九八年十二月二十五', '1998-12-25'],
  ['一千九百九十年五月三十日', '1990-05-30'],
  ['1990年0503', '1990-05-03'],
  ['19900503', '1990-05-03'],
  ['26/12/22', '2026-12-22'],
  ['27.1.1', '1927-01-01'],
  ['2026-12-23', undefined],
  ['19900230', undefined],
  ['1899-12-31', undefined],
  ['1990-5-3日出生', undefined],
  ['一九x零年五月三日', undefined],
  ['出生日期：1990-05-03', undefined],
  ['１９９０－０５－０３', undefined],
  ['', undefined],
])('the birthday in "%s" is %s', (spoken, date) => {
  expect(normalizeBirthdayText(spoken)).toBe(date);
});

test('shows birthdays with and without an hour', () => {
  const shown = {
    '1990/5/3 8时': '1990-05-03 08时',
    '1990-05-03 25': '1990-05-03 23时',
    '1990-05-03T08': '1990-05-03',
    '1990-13-01': '1991-01-01',
    未知: '未知',
  };
  for (const [text, display] of Object.entries(shown))
    expect(BaZiUtil.formatBirthdayDisplay(text)).toBe(display);
});

test('calculates the eight characters (八字) of a birthday', async () => {
  expect(await BaZiUtil.getBaZi('1990-05-03 08')).toBe('庚午 庚辰 戊辰 丙辰');
  // From 23:00 on, the hour pillar is the first one of the next day, but the day pillar doesn't change.
  expect(await BaZiUtil.getBaZi('1990-05-03 23')).toBe('庚午 庚辰 戊辰 甲子');
  // Without an hour there is no result.
  expect(await BaZiUtil.getBaZi('1990-05-03')).toBe('');
});
