import { makeAutoObservable, observableRef } from 'mobx';
import { type DayRange, dayText, today } from '@/app/core/utils/days';

/** How far back, in months. */
export const soldPeriods = [1, 3, 6];

/** A range of days that may be open at either end. */
type Days = Partial<DayRange>;
/** `created`: when items were ordered; `ordered`: when jobs were ordered; `booked`: for when jobs are booked. */
export type DaysName = 'created' | 'ordered' | 'booked';

const textsOf = ({ start, end }: Days) => ({
  begin: start && `${dayText(start)} 00:00:00`,
  end: end && `${dayText(end)} 23:59:59`,
});

/** Filters the sold orders by date. */
export class SoldFilter {
  /** Shows items from this many months back. If undefined, `created` applies instead. */
  months?: number = 1;
  created: Days = {};
  ordered: Days = {};
  booked: Days = {};

  constructor() {
    makeAutoObservable(
      this,
      { created: observableRef, ordered: observableRef, booked: observableRef },
      { autoBind: true },
    );
  }

  selectDateFilter(months: number) {
    this.months = months;
  }

  pickDate(name: DaysName, edge: keyof DayRange, day: Date) {
    this[name] = { ...this[name], [edge]: day };
    if (name === 'created') this.months = undefined;
  }

  /** Whether the range doesn't end before it begins. */
  isValid(name: DaysName): boolean {
    const { start, end } = name === 'created' ? this.days : this[name];
    return !start || !end || start <= end;
  }

  resetFilter(names: DaysName[]) {
    for (const name of names) this[name] = {};
    if (names.includes('created')) this.months = 1;
  }

  private get days(): Days {
    const { months, created } = this;
    if (!months) return created;
    const now = today();
    return {
      // The 28th at most, as the earlier month may have no later day.
      start: new Date(now.getFullYear(), now.getMonth() - months, Math.min(now.getDate(), 28)),
      end: new Date(now.getFullYear(), now.getMonth() + 1, 0),
    };
  }

  get ofThings() {
    const { begin, end } = textsOf(this.days);
    return { beginCreateTime: begin, endCreateTime: end };
  }

  get ofJobs() {
    const [ordered, booked] = [textsOf(this.ordered), textsOf(this.booked)];
    return {
      beginTime: ordered.begin,
      endTime: ordered.end,
      beginServiceTime: booked.begin,
      endServiceTime: booked.end,
    };
  }
}
