import { useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { dayText, today } from '@/app/core/utils/days';
import { DateWheels } from '@/app/core/widgets/date_sheet';
import { Wheel, Wheels } from '@/app/core/widgets/wheel';
import { readBirthday } from '../birthday';
import type { SettingsProfileController } from '../controllers/settings_profile_controller';
import { HideableSheet } from './hideable_sheet';

interface Props {
  profile: SettingsProfileController;
  close: Close;
}

export const changeGender = (profile: SettingsProfileController) =>
  nav.sheet<void>((close) => <GenderSheet profile={profile} close={close} />, { pullable: false });

/** The indexes are the server's values. */
const genders = ['男', '女'];

function GenderSheet({ profile, close }: Props) {
  const { sex = '' } = profile.card ?? {};
  const [chosen, setChosen] = useState(sex === '1' ? 1 : 0);
  return (
    <HideableSheet
      title="性别"
      // Also for the server's value for 未知.
      isHidden={!(sex in genders)}
      onSave={(isHidden) => profile.save('sex', isHidden ? '' : String(chosen))}
      close={close}
    >
      <Wheels>
        <Wheel label="性别" items={genders} chosen={chosen} onChoose={setChosen} />
      </Wheels>
    </HideableSheet>
  );
}

export const changeBirthday = (profile: SettingsProfileController) =>
  nav.sheet<void>((close) => <BirthdaySheet profile={profile} close={close} />, { pullable: false });

function BirthdaySheet({ profile, close }: Props) {
  const { birthday = '' } = profile.card ?? {};
  const [start] = useState(() => readBirthday(birthday) ?? new Date(2025, 11, 31));
  const [date, setDate] = useState(start);
  const until = today();
  const firstYear = Math.min(until.getFullYear() - 125, start.getFullYear());
  return (
    <HideableSheet
      title="生日"
      isHidden={birthday === ''}
      onSave={(isHidden) => profile.save('birthday', isHidden ? '' : dayText(date))}
      close={close}
    >
      <DateWheels
        parts={['year', 'month', 'day']}
        start={start}
        from={new Date(firstYear, 0)}
        until={until}
        latestFirst
        onChange={setDate}
      />
    </HideableSheet>
  );
}
