import { nav } from '@/app/core/navigation/navigator';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import type { Length } from '../length';
import { Face } from './face';
import css from './user.module.css';

interface Props {
  user?: UserInfoModel;
  size?: Length;
}

/** Picture and name of a post's author; a tap opens their page. */
export const UserHeader = ({ user, size }: Props) => (
  <button
    type="button"
    className={`reach ${css.header}`}
    disabled={!user}
    onClick={() => nav.push('/user/follow', user?.userId)}
  >
    <Face url={user?.avatar} size={size} />
    <span className="cut">{user ? user.nickName : '加载中…'}</span>
  </button>
);
