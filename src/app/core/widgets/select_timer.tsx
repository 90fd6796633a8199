import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import { addDays, today } from '@/app/core/utils/days';
import type { TimerModel } from '@/app/data/models/timer_model';
import { clock } from '@/platform/clock';
import { type Slot, SlotSheet, slotDay } from './slot_sheet';

/**
 * Lets the resident choose the day and time of a service. `onConfirm` is only called after "确定". The time is empty if
 * none was chosen.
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

/** Today and the six days after it. */
export const serviceDays = () => Array.from({ length: 7 }, (_, ahead) => slotDay(addDays(today(), ahead)));

/** Every half hour from 8:30 to 18:30. */
export const serviceTimes = Array.from({ length: 21 }, (_, i) => {
  const minutes = 8 * 60 + 30 * (i + 1);
  return `${Math.floor(minutes / 60)}:${minutes % 60 || '00'}`;
});

const passed = { word: '已过', reason: '这个时间已经过了，请选择其他时间' };

/** Returns the times of a day. Those that have already passed are `taken`. */
export function slotsOf(date: string): Slot[] {
  const now = new Date(clock.now());
  const minutes = date === slotDay(now).date ? now.getHours() * 60 + now.getMinutes() : -1;
  return serviceTimes.map((time) => {
    const [hour = 0, minute = 0] = time.split(':').map(Number);
    return { time, ...(hour * 60 + minute <= minutes && { taken: passed }) };
  });
}

const isFree = ({ taken }: Slot) => !taken;

interface Props {
  timer: TimerModel | undefined;
  onConfirm: (timer: TimerModel) => void;
}

function SelectTimer({ timer, onConfirm }: Props) {
  const [days] = useState(serviceDays);
  const [date, setDate] = useState(() => {
    // The day that was chosen before may have passed.
    const chosen = days.find((day) => day.date === timer?.date);
    return (chosen ?? days.find((day) => slotsOf(day.date).some(isFree)))?.date ?? '';
  });
  const [time, setTime] = useState(timer?.time ?? '');
  const slots = slotsOf(date);
  const isOffered = slots.some((slot) => slot.time === time && isFree(slot));
  return (
    <SlotSheet
      title="选择服务时间"
      days={days}
      date={date}
      onDate={setDate}
      slots={slots}
      time={time}
      onTime={setTime}
      onConfirm={() => onConfirm({ date, time: isOffered ? time : '' })}
    />
  );
}
