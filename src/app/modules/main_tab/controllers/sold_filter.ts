import { makeAutoObservable, observableRef } from 'mobx';
import { type DayRange, dayText, today } from '@/app/core/utils/days';

/** How far back, in months with the current one; or days of one's own choice. */
export const soldPeriods = [1, 3, 6];

const begin = (day: Date) => `${dayText(day)} 00:00:00`;
const end = (day: Date) => `${dayText(day)} 23:59:59`;

/** Which days the sold orders come from. */
export class SoldFilter {
  months = 1;
  /** Of used things, in place of the months. */
  days?: DayRange = undefined;
  /** Of odd jobs: when they were ordered, and for when. */
  ordered?: DayRange = undefined;
  booked?: DayRange = undefined;

  constructor() {
    makeAutoObservable(
      this,
      { days: observableRef, ordered: observableRef, booked: observableRef },
      { autoBind: true },
    );
  }

  selectDateFilter(months: number) {
    this.months = months;
    this.days = undefined;
  }

  setRange(name: 'days' | 'ordered' | 'booked', range: DayRange) {
    this[name] = range;
  }

  resetFilter() {
    this.selectDateFilter(1);
    this.ordered = undefined;
    this.booked = undefined;
  }

  get ofThings() {
    const now = today();
    const first = new Date(now.getFullYear(), now.getMonth() + 1 - this.months);
    const last = new Date(now.getFullYear(), now.getMonth() + 1, 0);
    const range = this.days ?? { start: first, end: last };
    return { beginCreateTime: begin(range.start), endCreateTime: end(range.end) };
  }

  get ofJobs() {
    const { ordered, booked } = this;
    return {
      beginTime: ordered && begin(ordered.start),
      endTime: ordered && end(ordered.end),
      beginServiceTime: booked && begin(booked.start),
      endServiceTime: booked && end(booked.end),
    };
  }
}
