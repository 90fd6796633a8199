import { useState } from 'react';
import { showSelectAddressDialog } from '@/app/core/widgets/select_address';
import { showSelectPersonDialog } from '@/app/core/widgets/select_person';
import { showSelectTimerDialog } from '@/app/core/widgets/select_timer';
import type { AddressModel } from '@/app/data/models/address_model';
import type { TimerModel } from '@/app/data/models/timer_model';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import css from '../kit_view.module.css';

export const title = '选择器';

export default function Pickers() {
  const [address, setAddress] = useState<AddressModel>();
  const [timer, setTimer] = useState<TimerModel>();
  const [friends, setFriends] = useState<UserInfoModel[]>([]);
  const add = (chosen: UserInfoModel[]) => setFriends([...friends, ...chosen]);
  return (
    <div className={css.stack}>
      <div className={css.flow}>
        <button
          type="button"
          className="btn low"
          onClick={() => showSelectAddressDialog(address, setAddress)}
        >
          选择地址
        </button>
        <button type="button" className="btn low" onClick={() => showSelectTimerDialog(timer, setTimer)}>
          选择服务时间
        </button>
        <button type="button" className="btn low" onClick={() => showSelectPersonDialog(friends, add)}>
          选择朋友
        </button>
      </div>
      <output aria-label="选择结果">
        {address?.doorText} {timer?.date} {timer?.time} {friends.map(({ nickName }) => `@${nickName} `)}
      </output>
    </div>
  );
}
