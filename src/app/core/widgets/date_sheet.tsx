import { type ReactNode, useRef, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import {
  clampDateParts,
  type DateParts,
  type DayRange,
  dateOf,
  dayOf,
  partsOf,
  tapInRange,
  today,
} from '@/app/core/utils/days';
import arrow from '@/assets/images/arrow_right.svg?raw';
import { clock } from '@/platform/clock';
import css from './date_sheet.module.css';
import { Icon } from './icon';
import { MonthGrid } from './month_grid';
import { Wheel, Wheels } from './wheel';

type Part = keyof DateParts;

const firstOfMonth = (date: Date) => new Date(date.getFullYear(), date.getMonth());

const units: Record<Part, string> = { year: '年', month: '月', day: '日', hour: '时', minute: '分' };

interface WheelsProps {
  parts: readonly Part[];
  /** The date shown at first, limited to `from` and `until`. */
  start: Date;
  from: Date;
  until: Date;
  /** Lists the years in descending order. */
  latestFirst?: boolean;
  /** Called after a wheel has turned, with the date that the wheels show. */
  onChange: (date: Date) => void;
  /** More wheels, at the right. */
  children?: ReactNode;
}

/** Wheels to choose a date. They only offer dates that exist and lie between `from` and `until`. */
export function DateWheels({ parts, start, from, until, latestFirst, onChange, children }: WheelsProps) {
  // Not limited to existing dates, so that the 31st returns after the month wheel has passed February.
  const [wanted, setWanted] = useState(() => partsOf(start));
  const { parts: shown, limits } = clampDateParts(wanted, from, until);
  // Several wheels may turn before the next rendering.
  const latest = useRef(wanted);
  const turn = (part: Part, value: number) => {
    latest.current = { ...latest.current, [part]: value };
    setWanted(latest.current);
    onChange(dateOf(clampDateParts(latest.current, from, until).parts));
  };
  return (
    <Wheels>
      {parts.map((part) => {
        const { min, max } = limits[part];
        const digits = part === 'hour' || part === 'minute' ? 2 : 1;
        const isDownwards = latestFirst && part === 'year';
        const valueAt = (i: number) => (isDownwards ? max - i : min + i);
        const items = Array.from(
          { length: max - min + 1 },
          (_, i) => String(valueAt(i)).padStart(digits, '0') + units[part],
        );
        return (
          <Wheel
            key={part}
            label={units[part]}
            items={items}
            chosen={isDownwards ? max - shown[part] : shown[part] - min}
            onChoose={(item) => turn(part, valueAt(item))}
          />
        );
      })}
      {children}
    </Wheels>
  );
}

interface Question {
  title: string;
  /** The date shown at first; the current time by default. */
  chosen?: Date;
  from: Date;
  until: Date;
}

/** Lets the resident choose a day. Resolves with its midnight, or with undefined if they don't tap 确定. */
export const askDate = (question: Question) => ask(question, ['year', 'month', 'day'], dayOf);

/** The same for a month. Resolves with its first day. */
export const askMonth = (question: Question) => ask(question, ['year', 'month'], firstOfMonth);

/** The same for a time on the day of `chosen`, or today. */
export function askTime({ title, chosen }: Pick<Question, 'title' | 'chosen'>) {
  const from = dayOf(chosen ?? today());
  const until = new Date(from.getFullYear(), from.getMonth(), from.getDate(), 23, 59);
  return ask({ title, chosen, from, until }, ['hour', 'minute']);
}

const ask = (question: Question, parts: readonly Part[], whole = (date: Date) => date) =>
  nav.sheet<Date>((close) => <DateSheet question={question} parts={parts} whole={whole} close={close} />, {
    pullable: false,
  });

interface SheetProps {
  question: Question;
  parts: readonly Part[];
  whole: (date: Date) => Date;
  close: Close<Date>;
}

function DateSheet({ question, parts, whole, close }: SheetProps) {
  const { title, from, until } = question;
  const [start] = useState(() =>
    dateOf(clampDateParts(partsOf(question.chosen ?? new Date(clock.now())), from, until).parts),
  );
  const [date, setDate] = useState(start);
  return (
    <DateSheetFrame title={title} onCancel={() => close()} onConfirm={() => close(whole(date))}>
      <DateWheels parts={parts} start={start} from={from} until={until} onChange={setDate} />
    </DateSheetFrame>
  );
}

interface RangeQuestion extends Omit<Question, 'chosen'> {
  chosen?: DayRange;
}

/** Lets the resident choose the first and the last day on a calendar. */
export const askDateRange = (question: RangeQuestion) =>
  nav.sheet<DayRange>((close) => <RangeSheet question={question} close={close} />, { pullable: false });

function RangeSheet({ question, close }: { question: RangeQuestion; close: Close<DayRange> }) {
  const { title, from, until } = question;
  const [range, setRange] = useState(question.chosen);
  const [month, setMonth] = useState(() => firstOfMonth(range?.end ?? today()));
  const neighbour = (step: number) => new Date(month.getFullYear(), month.getMonth() + step);
  const jump = async () =>
    setMonth((await askMonth({ title: '选择月份', chosen: month, from, until })) ?? month);
  return (
    <DateSheetFrame title={title} onCancel={() => close()} onConfirm={range && (() => close(range))}>
      <div className={css.calendar}>
        <nav>
          <button
            type="button"
            aria-label="上个月"
            disabled={month <= from}
            onClick={() => setMonth(neighbour(-1))}
          >
            <Icon svg={arrow} size={20} />
          </button>
          <button type="button" aria-label="选择月份" onClick={jump} />
          <button
            type="button"
            aria-label="下个月"
            disabled={neighbour(1) > until}
            onClick={() => setMonth(neighbour(1))}
          >
            <Icon svg={arrow} size={20} />
          </button>
        </nav>
        <MonthGrid
          month={month}
          range={range}
          from={from}
          until={until}
          onTap={(day) => setRange(tapInRange(range, day))}
        />
      </div>
    </DateSheetFrame>
  );
}

interface FrameProps {
  title: string;
  onCancel: () => void;
  /** Without it, 确定 is disabled. */
  onConfirm?: () => void;
  children: ReactNode;
}

/** A date sheet with 取消, its title and 确定 above the wheels or the calendar. */
export const DateSheetFrame = ({ title, onCancel, onConfirm, children }: FrameProps) => (
  <div className={css.sheet}>
    <header>
      <button type="button" onClick={onCancel}>
        取消
      </button>
      <h2>{title}</h2>
      <button type="button" disabled={!onConfirm} onClick={onConfirm}>
        确定
      </button>
    </header>
    {children}
  </div>
);
