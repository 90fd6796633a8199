import { addDays, hourText, isSameDay, monthDayText } from '@/app/core/utils/days';
import { shownToday } from '@/app/core/utils/new_day';
import { readDate } from '@/app/core/utils/readers';

/** Formats a message's time: today only the hour, otherwise with the day. A text that is no date stays as it is. */
export function shownTime(time: string): string {
  const date = readDate(time);
  if (!date) return time;
  const hour = hourText(date);
  const now = shownToday();
  if (isSameDay(date, now)) return hour;
  if (isSameDay(date, addDays(now, -1))) return `昨天 ${hour}`;
  const day = `${monthDayText(date)} ${hour}`;
  return date.getFullYear() === now.getFullYear() ? day : `${date.getFullYear()}年${day}`;
}
