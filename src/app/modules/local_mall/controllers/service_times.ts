import { addDays, dayText, hourText } from '@/app/core/utils/days';
import type { HomeServiceWorkTimeModel } from '@/app/data/models/home_service_models';

const minutesOf = (time = '') => {
  const [, hour, minute] = /^\s*(\d{1,2}):(\d{1,2})\s*$/.exec(time) ?? [];
  return hour === undefined ? Number.NaN : Number(hour) * 60 + Number(minute);
};

const dayNumber = (date: Date) => date.getDay() || 7;

/** Today and the next sixty days, without days off. */
export function workDays(workTimes: readonly HomeServiceWorkTimeModel[], now: Date): Date[] {
  const resting = new Set(workTimes.filter(({ isRest }) => isRest).map(({ day }) => day));
  return Array.from({ length: 61 }, (_, ahead) => addDays(now, ahead)).filter(
    (day) => !resting.has(dayNumber(day)),
  );
}

export interface StartTime {
  /** As "9:30". */
  time: string;
  start: Date;
  state: 'free' | 'resting' | 'tooSoon';
}

/** The half-hour slots that are left of a day. A free one begins in an hour or later, and lies within working hours. */
export function startTimes(
  day: Date,
  workTimes: readonly HomeServiceWorkTimeModel[],
  now: Date,
): StartTime[] {
  const work = workTimes.find((one) => one.day === dayNumber(day));
  const ranges = (work && !work.isRest ? work.ranges : []).map((range) => range.split('-').map(minutesOf));
  const thisMinute = new Date(now).setSeconds(0, 0);
  return Array.from({ length: 48 }, (_, half) => half * 30).flatMap((minutes) => {
    const start = new Date(day.getFullYear(), day.getMonth(), day.getDate(), 0, minutes);
    const ahead = start.getTime() - thisMinute;
    if (ahead < 0) return [];
    const works = ranges.some(
      ([from = Number.NaN, until = Number.NaN]) => from <= minutes && minutes + 30 <= until,
    );
    const time = `${Math.floor(minutes / 60)}:${minutes % 60 || '00'}`;
    return [{ time, start, state: !works ? 'resting' : ahead < 3_600_000 ? 'tooSoon' : 'free' }];
  });
}

/** "06月03日09:30" */
export const timeText = (time: Date) => `${dayText(time).slice(5).replace('-', '月')}日${hourText(time)}`;
