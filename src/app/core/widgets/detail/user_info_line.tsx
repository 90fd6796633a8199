import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { FollowBtn } from '../user/follow_btn';
import { UserHeader } from '../user/user_header';
import css from './detail.module.css';

interface Props {
  /** Undefined until the page's content has loaded. */
  user?: UserInfoModel;
}

/** The publisher of a page's content, with a follow button unless that is the resident. */
export const UserInfoLine = ({ user }: Props) => (
  <div className={css.publisher}>
    <UserHeader user={user} />
    {user?.userId !== TokenService.userId && <FollowBtn publisherUser={user} width={70} />}
  </div>
);
