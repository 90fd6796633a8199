import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { FollowBtn } from '../user/follow_btn';
import { UserHeader } from '../user/user_header';
import css from './detail.module.css';

interface Props {
  /** Comes with what the page shows. */
  user?: UserInfoModel;
  /** After the resident has followed the publisher. */
  onFollow?: () => void;
}

/** Who publishes what the page shows, with the button that follows them. */
export const UserInfoLine = ({ user, onFollow }: Props) => (
  <div className={css.publisher}>
    <UserHeader user={user} />
    <FollowBtn publisherUser={user} onFollowed={onFollow} width={70} />
  </div>
);
