import { useEffect, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { BaZiUtil } from '@/app/core/utils/ba_zi_util';
import { dayText, isSameDay, today } from '@/app/core/utils/days';
import { DateSheetFrame, DateWheels } from '@/app/core/widgets/date_sheet';
import { Wheel } from '@/app/core/widgets/wheel';
import { ageOf } from '@/app/data/models/health/health_archive';
import { clock } from '@/platform/clock';
import css from './birth_sheet.module.css';

/** The first stands for an hour that nobody knows. */
const hours = ['', ...Array.from({ length: 24 }, (_, hour) => String(hour).padStart(2, '0'))];

interface Props {
  chosen: string;
  close: Close<string>;
}

/** Lets the resident choose when somebody was born, as archives keep it: "1990-05-17 08", or only the day. */
export const askBirth = (chosen: string) =>
  nav.sheet<string>((close) => <BirthSheet chosen={chosen} close={close} />, { pullable: false });

function BirthSheet({ chosen, close }: Props) {
  const [until] = useState(today);
  /** Undefined until a wheel turns if no birthday is known: 确定 must not make somebody a newborn. */
  const [known, setKnown] = useState(() => BaZiUtil.parseBirthday(chosen));
  const date = known ?? until;
  const [hour, setHour] = useState(() => BaZiUtil.normalizeBirthday(chosen).split(' ')[1] ?? '');
  const birthday = `${dayText(date)} ${hour}`.trim();
  // If today is selected, only the hours up to now can be chosen.
  const past = isSameDay(date, until) ? hours.slice(0, new Date(clock.now()).getHours() + 2) : hours;
  return (
    <DateSheetFrame title="选择生日" onCancel={() => close()} onConfirm={known && (() => close(birthday))}>
      <DateWheels
        parts={['year', 'month', 'day']}
        start={date}
        from={new Date(1900, 0)}
        until={until}
        onChange={setKnown}
      >
        <Wheel
          label="时"
          items={past.map((one) => (one ? `${one}时` : '时辰不详'))}
          chosen={Math.max(0, past.indexOf(hour))}
          onChoose={(item) => {
            setHour(past[item] ?? '');
            setKnown(date);
          }}
        />
      </DateWheels>
      <BirthNote birthday={birthday} age={ageOf(date) ?? 0} />
    </DateSheetFrame>
  );
}

/** Shows the 八字 and the age for the selected birthday. */
function BirthNote({ birthday, age }: { birthday: string; age: number }) {
  const [pillars, setPillars] = useState('');
  useEffect(() => {
    let isCurrent = true;
    BaZiUtil.getBaZi(birthday).then((text) => isCurrent && setPillars(text));
    return () => {
      isCurrent = false;
    };
  }, [birthday]);
  return (
    <p className={`num ${css.note}`}>
      <b>{pillars}</b>
      {age}岁
    </p>
  );
}
