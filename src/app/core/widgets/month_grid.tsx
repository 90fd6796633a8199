import { type DayRange, dayOf, daysInMonth, isSameDay, today, weekDays } from '@/app/core/utils/days';
import css from './month_grid.module.css';

interface Props {
  /** Any day of the month that is shown. */
  month: Date;
  range: DayRange;
  /** A tap on a day that has come already; `tapInRange` says what it makes of the range. */
  onTap: (day: Date) => void;
}

/** One month, in which a range of days is marked. */
export function MonthGrid({ month, range, onTap }: Props) {
  const [year, index] = [month.getFullYear(), month.getMonth()];
  const now = today();
  const [start, end] = [dayOf(range.start), dayOf(range.end)];
  const days = Array.from({ length: daysInMonth(year, index + 1) }, (_, i) => new Date(year, index, i + 1));
  return (
    <section className={css.month}>
      <h3>
        {year}年{index + 1}月
      </h3>
      <div className={`num ${css.grid}`}>
        {weekDays.map((name) => (
          <span key={name}>{name}</span>
        ))}
        {days.map((day, i) => {
          const isIn = day >= start && day <= end;
          return (
            <button
              key={day.getTime()}
              type="button"
              style={i === 0 ? { gridColumnStart: day.getDay() + 1 } : undefined}
              aria-label={`${index + 1}月${i + 1}日`}
              aria-pressed={isIn}
              disabled={day > now}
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
