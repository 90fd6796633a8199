import { clock } from '@/platform/clock';
import { localTimeText } from './common';
import { readDate } from './readers';

export const weekDays = ['日', '一', '二', '三', '四', '五', '六'] as const;

/** The start of the day, at midnight. All functions here use the phone's time zone. */
export const dayOf = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate());

export const today = () => dayOf(new Date(clock.now()));

/** The start of the day that is so many `days` later; -1 gives the day before. */
export const addDays = (date: Date, days: number) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);

export const isSameDay = (a: Date, b: Date) => dayOf(a).getTime() === dayOf(b).getTime();

/** The number of days from one midnight to another. Rounded, because the clocks may have changed in between. */
export const daysBetween = (from: Date, to: Date) => Math.round((to.getTime() - from.getTime()) / 86_400_000);

/** Whether a time such as "2026-03-05 09:00:00" has passed; false if it can't be read. */
export const isPast = (time?: string) =>
  (readDate(time)?.getTime() ?? Number.POSITIVE_INFINITY) < clock.now();

/** "2026-03-05" */
export const dayText = (date: Date) => localTimeText(date).slice(0, 10);

/** "3月5日" */
export const monthDayText = (date: Date) => `${date.getMonth() + 1}月${date.getDate()}日`;

/** "09:07" */
export const hourText = (date: Date) => localTimeText(date).slice(11, 16);

/** "2026-05-01 08:30", from the server's text for a time. What is no time stays as it is. */
export function minuteText(time: string): string {
  const date = readDate(time);
  return date ? localTimeText(date).slice(0, 16) : time.replace('T', ' ');
}

/** "刚刚", "5分钟前", "3小时前", "2天前"; after a month "03-05", and after a year "2026-03-05". */
export function agoText(date: Date): string {
  const minutes = Math.trunc((clock.now() - date.getTime()) / 60_000);
  if (minutes <= 0) return '刚刚';
  if (minutes < 60) return `${minutes}分钟前`;
  if (minutes < 24 * 60) return `${Math.trunc(minutes / 60)}小时前`;
  const days = Math.trunc(minutes / 60 / 24);
  if (days < 30) return `${days}天前`;
  return dayText(date).slice(days < 360 ? 5 : 0);
}

/** `month` counts from 1. */
export const daysInMonth = (year: number, month: number) => new Date(year, month, 0).getDate();

/** First and last day, both included. */
export interface DayRange {
  start: Date;
  end: Date;
}

/** The range after a tap on a day: a range of one day is extended to the new day, a longer one starts again with it. */
export function tapInRange(range: DayRange | undefined, day: Date): DayRange {
  if (!range || !isSameDay(range.start, range.end)) return { start: day, end: day };
  const first = dayOf(range.start);
  return day < first ? { start: day, end: first } : { start: first, end: day };
}

export interface DateParts {
  year: number;
  month: number;
  day: number;
  hour: number;
  minute: number;
}

const partNames = ['year', 'month', 'day', 'hour', 'minute'] as const;

export const partsOf = (date: Date): DateParts => ({
  year: date.getFullYear(),
  month: date.getMonth() + 1,
  day: date.getDate(),
  hour: date.getHours(),
  minute: date.getMinutes(),
});

export const dateOf = ({ year, month, day, hour, minute }: DateParts) =>
  new Date(year, month - 1, day, hour, minute);

export type PartLimits = Record<keyof DateParts, { min: number; max: number }>;

/**
 * Returns the nearest existing date between `from` and `until`: 31 February becomes the 28th or 29th. `limits` says how
 * far each part can be changed while the parts before it stay the same.
 */
export function clampDateParts(wanted: DateParts, from: Date, until: Date) {
  const [first, last] = [partsOf(from), partsOf(until)];
  const parts = { ...wanted };
  const limits = {} as PartLimits;
  let isFirst = true;
  let isLast = true;
  for (const name of partNames) {
    const own = {
      year: [first.year, last.year],
      month: [1, 12],
      day: [1, daysInMonth(parts.year, parts.month)],
      hour: [0, 23],
      minute: [0, 59],
    }[name] as [number, number];
    const min = isFirst ? first[name] : own[0];
    const max = isLast ? last[name] : own[1];
    parts[name] = Math.max(min, Math.min(max, wanted[name]));
    limits[name] = { min, max };
    isFirst &&= parts[name] === first[name];
    isLast &&= parts[name] === last[name];
  }
  return { parts, limits };
}
