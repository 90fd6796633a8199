import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { FollowBtn } from '../user/follow_btn';
import { UserHeader } from '../user/user_header';
import css from './detail.module.css';

interface Props {
  /** Comes with what the page shows. */
  user?: UserInfoModel;
}

/** Who publishes what the page shows, with the button that follows them; nobody follows themselves. */
export const UserInfoLine = ({ user }: Props) => (
  <div className={css.publisher}>
    <UserHeader user={user} />
    {user?.userId !== TokenService.userId && <FollowBtn publisherUser={user} width={70} />}
  </div>
);
