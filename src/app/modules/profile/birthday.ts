import { monthDayText } from '@/app/core/utils/days';

/** The server's "1990-01-05", "1990/1/5" or "1990-01-05 08:00:00"; undefined when it says nothing or anything else. */
export function readBirthday(text: string): Date | undefined {
  const [, year, month, day] = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})/.exec(text)?.map(Number) ?? [];
  return year && month && day ? new Date(year, month - 1, day) : undefined;
}

/** "1990年1月5日" */
export function birthdayText(text: string): string {
  const date = readBirthday(text);
  return date ? `${date.getFullYear()}年${monthDayText(date)}` : text || '不展示';
}
