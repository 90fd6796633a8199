import { observer } from 'mobx-react-lite';
import { Icon } from '@/app/core/widgets/icon';
import { showCommentSheetDialog } from '@/app/core/widgets/square/comment_sheet';
import { UserAvatar } from '@/app/core/widgets/user/user_avatar';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { UserInfoModel } from '@/app/data/models/user_info_model';
import { contentKind } from '@/app/data/providers/like';
import liked from '@/assets/images/collect_blue_fill.svg?raw';
import kept from '@/assets/images/favorite_fill.svg?raw';
import keep from '@/assets/images/icon_gray_collect.svg?raw';
import comment from '@/assets/images/icon_gray_comment.svg?raw';
import like from '@/assets/images/icon_gray_follow.svg?raw';
import share from '@/assets/images/icon_gray_share.svg?raw';
import { handleShareTap } from '../share_video';
import css from './film.module.css';

const nobody = UserInfoModel.fromJson({});

/** The column beside a film: its author, with buttons to like, comment, favourite and share. */
export const VideoRightOp = observer(function VideoRightOp({ post }: { post: ImgtItemModel }) {
  const { reaction } = post;
  const openComments = () =>
    showCommentSheetDialog({ kind: contentKind.video, postId: post.id, type: 'simple' });
  return (
    <aside className={`num ${css.actions}`}>
      <span className={css.face}>
        <UserAvatar user={post.publisherUser ?? nobody} size={45} />
      </span>
      <button type="button" aria-pressed={reaction.isLiked} onClick={reaction.toggleLike}>
        <Icon svg={reaction.isLiked ? liked : like} label="喜欢" />
        {String(reaction.likeCount)}
      </button>
      <button type="button" onClick={openComments}>
        <Icon svg={comment} label="评论" />
        {String(reaction.commentCount)}
      </button>
      <button type="button" aria-pressed={reaction.isFavorite} onClick={reaction.toggleFavorite}>
        <Icon svg={reaction.isFavorite ? kept : keep} label="收藏" />
        {String(reaction.favoriteCount)}
      </button>
      <button type="button" onClick={() => handleShareTap(post)}>
        <Icon svg={share} />
        分享
      </button>
    </aside>
  );
});
