import { nav } from '@/app/core/navigation/navigator';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import type { Length } from '../length';
import { Face } from './face';
import css from './user.module.css';

interface Props {
  user?: UserInfoModel;
  size?: Length;
}

/** A resident's picture; a tap opens their page. */
export const UserAvatar = ({ user, size }: Props) => (
  <button
    type="button"
    className={`reach ${css.avatar}`}
    aria-label={`${user?.nickName || '用户'}的主页`}
    disabled={!user}
    onClick={() => nav.push('/user/follow', user?.userId)}
  >
    <Face url={user?.avatar} size={size} />
  </button>
);
