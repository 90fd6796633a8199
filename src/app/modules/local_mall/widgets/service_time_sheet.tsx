import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { SlotSheet, slotDay } from '@/app/core/widgets/slot_sheet';
import { toast } from '@/app/core/widgets/toast';
import type { HomeServiceWorkTimeModel } from '@/app/data/models/home_service_models';
import { clock } from '@/platform/clock';
import { startTimes, workDays } from '../controllers/service_times';
import { mallTracker } from '../local_mall_behavior_tracker';
import css from './service_time_sheet.module.css';

const now = () => new Date(clock.now());

const reasons = {
  resting: { word: '休息', reason: '非工作时间不能选择' },
  tooSoon: { word: '不可预约', reason: '请预约当前时间1小时之后的时间' },
};

/** Asks for the time of a home service. Resolves with undefined if none is chosen. */
export async function showServiceTimeSheet(
  workTimes: readonly HomeServiceWorkTimeModel[],
): Promise<Date | undefined> {
  const days = workTimes.length > 0 ? workDays(workTimes, now()) : [];
  if (days.length === 0) {
    toast('暂无可预约时间');
    return undefined;
  }
  return nav.sheet<Date>((close) => <TimeSheet {...{ days, workTimes, close }} />, {
    pullable: false,
    outsideTap: 'stays',
  });
}

interface Props {
  days: Date[];
  workTimes: readonly HomeServiceWorkTimeModel[];
  close: Close<Date>;
}

function TimeSheet({ days, workTimes, close }: Props) {
  const labels = days.map(slotDay);
  const [date, setDate] = useState(labels[0]?.date ?? '');
  const [time, setTime] = useState('');
  const timesOf = (chosen: string) =>
    startTimes(days[labels.findIndex((label) => label.date === chosen)] as Date, workTimes, now());
  const confirm = () => {
    mallTracker.recordClick('确认');
    // The slot may have passed since it was tapped.
    const chosen = timesOf(date).find((one) => one.time === time);
    if (!time) toast('请选择服务时间');
    else if (chosen?.state === 'free') close(chosen.start);
    else toast(reasons.tooSoon.reason);
  };
  return (
    <div className={css.mall}>
      <SlotSheet
        title="请选择服务时间"
        note="商家接单后，服务开始1小时前可免费修改时间"
        days={labels}
        date={date}
        onDate={(chosen) => {
          setDate(chosen);
          setTime('');
        }}
        slots={timesOf(date).map(({ time: slot, state }) => ({
          time: slot,
          ...(state !== 'free' && { taken: reasons[state] }),
        }))}
        time={time}
        onTime={setTime}
        confirmText="确认"
        onConfirm={confirm}
        onClose={() => close()}
      />
    </div>
  );
}
