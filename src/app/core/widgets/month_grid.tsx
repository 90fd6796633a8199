import { type DayRange, dayOf, daysInMonth, isSameDay, today, weekDays } from '@/app/core/utils/days';
import css from './month_grid.module.css';

interface Props {
  /** Any day of the month that is shown. */
  month: Date;
  range?: DayRange;
  /** `tapInRange` returns the new range. */
  onTap: (day: Date) => void;
  /** The first and the last day that can be tapped; by default, all up to today. */
  from?: Date;
  until?: Date;
}

/** One month, in which a range of days is marked. */
export function MonthGrid({ month, range, onTap, from, until }: Props) {
  const [year, index] = [month.getFullYear(), month.getMonth()];
  const now = today();
  const days = Array.from({ length: daysInMonth(year, index + 1) }, (_, i) => new Date(year, index, i + 1));
  return (
    <section className={css.month}>
      <h2>
        {year}年{index + 1}月
      </h2>
      <div className={`num ${css.grid}`}>
        {weekDays.map((name) => (
          <span key={name}>{name}</span>
        ))}
        {days.map((day, i) => {
          const isIn = range !== undefined && day >= dayOf(range.start) && day <= dayOf(range.end);
          return (
            <button
              key={day.getTime()}
              type="button"
              style={i === 0 ? { gridColumnStart: day.getDay() + 1 } : undefined}
              aria-label={`${index + 1}月${i + 1}日`}
              aria-pressed={isIn}
              disabled={day > (until ?? now) || (from && day < dayOf(from))}
              onClick={() => onTap(day)}
            >
              {i + 1}
              {!isIn && isSameDay(day, now) && <small>今</small>}
            </button>
          );
        })}
      </div>
    </section>
  );
}
