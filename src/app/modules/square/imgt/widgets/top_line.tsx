import { observer } from 'mobx-react-lite';
import { BackButton } from '@/app/core/widgets/back_button';
import { Icon } from '@/app/core/widgets/icon';
import { shareLink } from '@/app/core/widgets/share/share_link';
import { showWechatShareSheet } from '@/app/core/widgets/share/wechat_share_sheet';
import { FollowBtn } from '@/app/core/widgets/user/follow_btn';
import { UserHeader } from '@/app/core/widgets/user/user_header';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { TokenService } from '@/app/data/services/token_service';
import share from '@/assets/images/share.svg?raw';
import { squareTracker } from '../../behavior/square_behavior_tracker';
import css from './top_line.module.css';

function sharePost({ id, title }: ImgtItemModel) {
  squareTracker.recordShare(id, title);
  return showWechatShareSheet(shareLink('/imgt/detail', id));
}

/** The top bar of a post's pages: its author, with buttons to follow them and to share the post. */
export const TopLine = observer(function TopLine({ post }: { post?: ImgtItemModel }) {
  return (
    <header className={css.bar}>
      <BackButton />
      {post && (
        <>
          {/* The author may have left the estate's app. */}
          {post.publisherUser ? <UserHeader user={post.publisherUser} size={20} /> : <span />}
          {post.publisherUser && post.publisherId !== TokenService.userId && (
            <FollowBtn publisherUser={post.publisherUser} width={70} />
          )}
          <button type="button" className="reach" aria-label="分享" onClick={() => sharePost(post)}>
            <Icon svg={share} size={20} />
          </button>
        </>
      )}
    </header>
  );
});
