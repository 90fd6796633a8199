import { type ReactNode, useEffect, useRef } from 'react';
import { unit } from '@/app/core/theme/scaling';
import { dayOf, daysBetween, monthDayText, today, weekDays } from '@/app/core/utils/days';
import cross from '@/assets/images/icon_white_close.svg?raw';
import { BottomBtn } from './button/bottom_btn';
import { Icon } from './icon';
import css from './slot_sheet.module.css';
import { toast } from './toast';
import { useCentred } from './use_centred';

export interface SlotDay {
  /** As "今天" or "周三". */
  week: string;
  /** As "3月7日". */
  date: string;
}

const near = ['今天', '明天', '后天'];

export function slotDay(day: Date): SlotDay {
  return {
    week: near[daysBetween(today(), dayOf(day))] ?? `周${weekDays[day.getDay()]}`,
    date: monthDayText(day),
  };
}

export interface Slot {
  time: string;
  /** Set if the slot can't be chosen. The slot shows `word`; a tap shows `reason`. */
  taken?: { word: string; reason: string };
}

interface Props {
  title: string;
  note?: string;
  days: readonly SlotDay[];
  date: string;
  onDate: (date: string) => void;
  /** Those of the chosen day. */
  slots: readonly Slot[];
  time: string;
  onTime: (time: string) => void;
  confirmText?: string;
  onConfirm: () => void;
  /** Shows a cross that leaves without a choice. */
  onClose?: () => void;
}

/** The content of a sheet that asks for an appointment: first the day, then the time. */
export function SlotSheet(props: Props) {
  const {
    title,
    note,
    days,
    date,
    onDate,
    slots,
    time,
    onTime,
    confirmText = '确定',
    onConfirm,
    onClose,
  } = props;
  const dayBar = useCentred<HTMLDivElement>(date);
  const times = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each day has its own first time
  useEffect(() => {
    const box = times.current;
    const free = box?.querySelector('label');
    // Scrolls to the first free time. A part of the row above stays visible, to show that there is one.
    if (box && free) box.scrollTop = free.offsetTop - box.offsetTop - 20 * unit.w;
  }, [date]);
  return (
    <div className={css.sheet}>
      <h2 className="sheet-title">{title}</h2>
      {onClose && (
        <button type="button" className="sheet-close" aria-label="关闭" onClick={onClose}>
          <Icon svg={cross} size={20} color="#fff" />
        </button>
      )}
      {note && <p className={css.note}>{note}</p>}
      <div ref={dayBar} className={css.days} role="radiogroup" aria-label="日期">
        {days.map((day) => (
          <Choice
            key={day.date}
            group="service-day"
            label={`${day.week} ${day.date}`}
            value={day.date}
            chosen={date}
            onChoose={onDate}
          >
            <span aria-hidden>{day.week}</span>
            <span aria-hidden>{day.date}</span>
          </Choice>
        ))}
      </div>
      <div ref={times} className={css.times} role="radiogroup" aria-label="时间">
        {slots.map(({ time: slot, taken }) =>
          taken ? (
            <button key={slot} type="button" onClick={() => toast(taken.reason)}>
              <small>{taken.word}</small>
              {slot}
            </button>
          ) : (
            <Choice key={slot} group="service-time" value={slot} chosen={time} onChoose={onTime}>
              {slot}
            </Choice>
          ),
        )}
        {slots.length === 0 && <p>暂无可预约时间</p>}
      </div>
      <BottomBtn text={confirmText} onTap={onConfirm} />
    </div>
  );
}

interface ChoiceProps {
  group: string;
  /** For screen readers, where the choice shows more than one line. */
  label?: string;
  value: string;
  chosen: string;
  onChoose: (value: string) => void;
  children: ReactNode;
}

/** A native radio button with its own styling, so that arrow keys and screen readers work. */
const Choice = ({ group, label, value, chosen, onChoose, children }: ChoiceProps) => (
  <label className="press reach" data-chosen={value === chosen}>
    <input
      type="radio"
      name={group}
      aria-label={label}
      checked={value === chosen}
      onChange={() => onChoose(value)}
    />
    {children}
  </label>
);
