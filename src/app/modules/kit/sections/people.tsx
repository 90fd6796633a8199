import { useState } from 'react';
import { NetImage } from '@/app/core/widgets/net_image';
import { Face } from '@/app/core/widgets/user/face';
import { FollowBtn } from '@/app/core/widgets/user/follow_btn';
import { UserAvatar } from '@/app/core/widgets/user/user_avatar';
import { UserHeader } from '@/app/core/widgets/user/user_header';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import css from '../kit_view.module.css';

export const title = '图片与用户';

const people = [
  { ownerId: 1003, nickName: '老陈修修补补', avatar: '/files/avatars/repairman.webp' },
  { ownerId: 1948327650219483137n, nickName: '周阿姨', avatar: '/files/avatars/grandma.webp' },
].map(UserInfoModel.fromJson);

export default function People() {
  const [turn, setTurn] = useState(0);
  const user = people[turn % people.length];
  return (
    <div className={css.stack}>
      <div className={css.flow}>
        <NetImage url="/files/banners/fresh-fruit.webp" width={160} height={90} />
        <NetImage url="/files/nothing.webp" width={60} height={90} />
        <NetImage url=" " width={60} height={90} />
        <NetImage url="/files/banners/pet-day.webp" width="100%" height={60} fit="fitWidth" />
        <NetImage url="/files/banners/charity.webp" width="100%" height={60} fit="fitHeight" />
      </div>
      <div className={css.flow}>
        <UserHeader user={user} />
        <FollowBtn publisherUser={user} />
        <button type="button" className="btn mini quiet" onClick={() => setTurn(turn + 1)}>
          换人
        </button>
      </div>
      <div className={css.flow}>
        <UserAvatar user={user} size={45} />
        <UserAvatar user={user} size={20} />
        <Face />
        <UserHeader />
      </div>
    </div>
  );
}
