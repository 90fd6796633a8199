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
  /** After the resident's page, opened by a tap, has been closed again. */
  onReturn?: () => void;
}

/** A resident's round picture; it opens their page. */
export function UserAvatar({ user, size = 'normal', backgroundColor, onReturn }: Props) {
  const [isBroken, onError] = useBrokenPicture(user?.avatar);
  const open = async () => {
    await nav.push('/user/follow', user?.userId);
    onReturn?.();
  };
  return (
    <button
      type="button"
      className={`reach ${css.avatar}`}
      data-size={size}
      style={{ background: backgroundColor === 'transparent' ? undefined : backgroundColor }}
      aria-label={user?.nickName || '用户'}
      disabled={!user}
      onClick={open}
    >
      {user?.avatar && !isBroken ? (
        <img key={user.avatar} src={user.avatar} alt="" loading="lazy" onError={onError} />
      ) : (
        <Icon svg={person} color="#fff" />
      )}
    </button>
  );
}
