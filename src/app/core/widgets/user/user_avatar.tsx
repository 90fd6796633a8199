import { nav } from '@/app/core/navigation/navigator';
import type { UserInfoModel } from '@/app/data/models/user_info_model';
import person from '@/assets/images/health_tab_mine_s.svg?raw';
import { Icon } from '../icon';
import { useBrokenPicture } from '../use_again';
import css from './user.module.css';

interface Props {
  user?: UserInfoModel;
  size?: 'normal' | 'middle' | 'mini';
  /** Grey when not given or "transparent": the person without a picture is white. */
  backgroundColor?: string;
}

/** A resident's round picture. */
export function UserFace({ user, size = 'normal', backgroundColor }: Props) {
  const [isBroken, onError] = useBrokenPicture(user?.avatar);
  return (
    <span
      className={css.face}
      data-size={size}
      style={{ background: backgroundColor === 'transparent' ? undefined : backgroundColor }}
    >
      {user?.avatar && !isBroken ? (
        <img key={user.avatar} src={user.avatar} alt="" loading="lazy" onError={onError} />
      ) : (
        <Icon svg={person} color="#fff" />
      )}
    </span>
  );
}

/** The same, where it opens their page by itself. */
export const UserAvatar = (props: Props) => (
  <button
    type="button"
    className={`reach ${css.avatar}`}
    aria-label={`${props.user?.nickName || '用户'}的主页`}
    disabled={!props.user}
    onClick={() => nav.push('/user/follow', props.user?.userId)}
  >
    <UserFace {...props} />
  </button>
);
