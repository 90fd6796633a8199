import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { today } from '@/app/core/utils/days';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { Wheel, Wheels } from '@/app/core/widgets/wheel';
import type { PropertyPaymentTime } from '@/app/data/models/property_payment';

const months = ['全部', ...Array.from({ length: 12 }, (_, i) => `${i + 1}月`)];

/** Lets the resident choose a year, a month, both or neither; undefined when the sheet is closed without 保存. */
export const askPropertyPaymentTime = (chosen: PropertyPaymentTime) =>
  nav.sheet<PropertyPaymentTime>((close) => <PropertyPaymentTimeFilterSheet start={chosen} close={close} />, {
    pullable: false,
  });

function PropertyPaymentTimeFilterSheet({
  start,
  close,
}: {
  start: PropertyPaymentTime;
  close: Close<PropertyPaymentTime>;
}) {
  const [time, setTime] = useState(start);
  const thisYear = today().getFullYear();
  const years = Array.from({ length: 6 }, (_, i) => thisYear - 5 + i);
  const yearAt = time.year ? years.indexOf(time.year) : years.length;
  return (
    <PickerSheet
      title="时间筛选"
      fitsContent
      action={
        <button type="button" className="reach" onClick={() => close(time)}>
          保存
        </button>
      }
    >
      <Wheels>
        <Wheel
          label="年"
          items={[...years.map((year) => `${year}年`), '全部']}
          chosen={yearAt}
          onChoose={(i) => setTime((last) => ({ ...last, year: years[i] }))}
        />
        <Wheel
          label="月"
          items={months}
          chosen={time.month ?? 0}
          onChoose={(i) => setTime((last) => ({ ...last, month: i || undefined }))}
        />
      </Wheels>
    </PickerSheet>
  );
}
