import { dayText, today } from '@/app/core/utils/days';
import type { TimerModel } from '@/app/data/models/timer_model';

/** "2026-03-05 09:30:00" for "3月5日" and "9:30"; empty when there is no such time. Days that have passed are next year's. */
export function formatEmploymentServiceTime({ date, time }: TimerModel): string {
  const [, month, day] = /^(\d{1,2})月(\d{1,2})日$/.exec(date.trim())?.map(Number) ?? [];
  const [, hour = 24, minute = 60] = /^(\d{1,2}):(\d{2})$/.exec(time.trim())?.map(Number) ?? [];
  if (!month || !day || hour > 23 || minute > 59) return '';
  const now = today();
  const inYear = (year: number) => new Date(year, month - 1, day);
  const wanted = inYear(now.getFullYear()) < now ? inYear(now.getFullYear() + 1) : inYear(now.getFullYear());
  // `Date` turns a day that doesn't exist, such as 2月30日, into one of the next month.
  if (wanted.getMonth() !== month - 1) return '';
  return `${dayText(wanted)} ${time.trim().padStart(5, '0')}:00`;
}
