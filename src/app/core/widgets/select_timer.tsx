import { type ReactNode, useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { today, weekDays } from '@/app/core/utils/days';
import type { TimerModel } from '@/app/data/models/timer_model';
import { BottomBtn } from './button/bottom_btn';
import css from './select_timer.module.css';
import { useCentred } from './use_centred';

/**
 * Lets the resident choose the day and time of a service; a sheet that is closed without "确定" calls nothing. The
 * time is empty when none was chosen.
 */
export async function showSelectTimerDialog(
  timer: TimerModel | undefined,
  onConfirm: (timer: TimerModel) => void,
) {
  const chosen = await nav.sheet<TimerModel>((close) => <SelectTimer timer={timer} onConfirm={close} />, {
    pullable: false,
  });
  if (chosen) onConfirm(chosen);
}

const near = ['今天', '明天', '后天'];

/** Today and the six days after it. */
export function serviceDays() {
  const now = today();
  return Array.from({ length: 7 }, (_, ahead) => {
    const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() + ahead);
    return {
      week: near[ahead] ?? `周${weekDays[day.getDay()]}`,
      date: `${day.getMonth() + 1}月${day.getDate()}日`,
    };
  });
}

/** Every half hour from 8:30 to 18:30. */
export const serviceTimes = Array.from({ length: 21 }, (_, i) => {
  const minutes = 8 * 60 + 30 * (i + 1);
  return `${Math.floor(minutes / 60)}:${minutes % 60 || '00'}`;
});

interface Props {
  timer: TimerModel | undefined;
  onConfirm: (timer: TimerModel) => void;
}

function SelectTimer({ timer, onConfirm }: Props) {
  const [days] = useState(serviceDays);
  const [date, setDate] = useState(timer?.date || days[0]?.date || '');
  const [time, setTime] = useState(timer?.time ?? '');
  const dayBar = useCentred<HTMLDivElement>(date);
  return (
    <div className={css.sheet}>
      <h2 className="sheet-title">选择服务时间</h2>
      <div ref={dayBar} className={css.days} role="radiogroup" aria-label="日期">
        {days.map((day) => (
          <Choice key={day.date} group="service-day" value={day.date} chosen={date} onChoose={setDate}>
            <span>{day.week}</span>
            <span>{day.date}</span>
          </Choice>
        ))}
      </div>
      <div className={css.times} role="radiogroup" aria-label="时间">
        {serviceTimes.map((slot) => (
          <Choice key={slot} group="service-time" value={slot} chosen={time} onChoose={setTime}>
            {slot}
          </Choice>
        ))}
      </div>
      <BottomBtn text="确定" onTap={() => onConfirm({ date, time })} />
    </div>
  );
}

interface ChoiceProps {
  group: string;
  value: string;
  chosen: string;
  onChoose: (value: string) => void;
  children: ReactNode;
}

/** A real radio button under the looks: the arrow keys and screen readers know it. */
const Choice = ({ group, value, chosen, onChoose, children }: ChoiceProps) => (
  <label className="press reach">
    <input type="radio" name={group} checked={value === chosen} onChange={() => onChoose(value)} />
    {children}
  </label>
);
