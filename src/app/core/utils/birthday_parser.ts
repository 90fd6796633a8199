import { clock } from '@/platform/clock';

const pad = (value: number) => String(value).padStart(2, '0');

const digits: Record<string, number> = {
  零: 0,
  〇: 0,
  一: 1,
  二: 2,
  两: 2,
  三: 3,
  四: 4,
  五: 5,
  六: 6,
  七: 7,
  八: 8,
  九: 9,
};
const units: Record<string, number> = { 十: 10, 百: 100, 千: 1000 };

/** "1990", "一九九零", "一千九百九十" or "二十五"; NaN for anything else. */
export function parseChineseNumber(text: string): number {
  if (/^\d+$/.test(text)) return Number(text);
  const chars = [...text];
  if (chars.every((char) => char in digits)) return Number(chars.map((char) => digits[char]).join(''));
  let total = 0;
  let digit = 0;
  // What a last digit without a unit is multiplied by: 三百五 is 350, but 三百零五 is 305.
  let worth = 1;
  for (const char of chars) {
    const unit = units[char];
    const value = digits[char];
    if (unit) {
      total += (digit || 1) * unit;
      digit = 0;
      worth = unit / 10;
    } else if (value !== undefined) {
      digit = value;
      if (digit === 0) worth = 1;
    } else return Number.NaN;
  }
  return total + digit * worth;
}

/** Completes a year of two digits to the latest one that isn't in the future: 90 is 1990. */
function wholeYear(year: number, thisYear: number): number {
  if (year > 99) return year;
  const latest = thisYear - (thisYear % 100) + year;
  return latest > thisYear ? latest - 100 : latest;
}

const forms = [
  /^(\d{2,4})[-/.年](\d{1,2})[-/.月](\d{1,2})日?$/,
  /^(\d{2,4})年(\d{2})(\d{2})$/,
  /^(\d{4})(\d{2})(\d{2})$/,
  /^(.+?)年(.+?)月(.+?)日?$/,
];

/** Converts a spoken or typed birth date to "1990-05-03"; undefined unless it is a date between 1900 and today. */
export function normalizeBirthdayText(spoken: string): string | undefined {
  const text = spoken
    .replace(/\s/g, '')
    .replace(/^出生日期/, '')
    .replace(/[，。！？、；：,.!?;:]+$/, '')
    .replace(/号/g, '日');
  const match = forms.map((form) => form.exec(text)).find(Boolean);
  if (!match) return undefined;

  const today = new Date(clock.now());
  const [said = Number.NaN, month = Number.NaN, day = Number.NaN] = match.slice(1).map(parseChineseNumber);
  const year = wholeYear(said, today.getFullYear());
  const date = new Date(year, month - 1, day);
  const exists = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day;
  if (!exists || year < 1900 || date > today) return undefined;
  return [year, pad(month), pad(day)].join('-');
}
