import { nav } from '@/app/core/navigation/navigator';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import css from './user.module.css';
import { UserAvatar } from './user_avatar';

interface Props {
  user?: UserInfoModel;
  size?: 'normal' | 'mini';
}

/** Who is behind a post: picture and name, both leading to their page. */
export const UserHeader = ({ user, size }: Props) => (
  <div className={css.header}>
    <UserAvatar user={user} size={size} />
    <button
      type="button"
      className={`cut ${css.name}`}
      disabled={!user}
      onClick={() => nav.push('/user/follow', user?.userId)}
    >
      {user ? user.nickName : '加载中…'}
    </button>
  </div>
);
