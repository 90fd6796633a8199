import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef, useState } from 'react';
import { Icon } from '@/app/core/widgets/icon';
import { NetImage } from '@/app/core/widgets/net_image';
import { showCommentSheetDialog } from '@/app/core/widgets/square/comment_sheet';
import { FollowBtn } from '@/app/core/widgets/user/follow_btn';
import { UserAvatar } from '@/app/core/widgets/user/user_avatar';
import type { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { contentKind } from '@/app/data/providers/like';
import { TokenService } from '@/app/data/services/token_service';
import liked from '@/assets/images/collect_blue_fill.svg?raw';
import person from '@/assets/images/health_tab_mine_s.svg?raw';
import comment from '@/assets/images/icon_gray_comment_empty.svg?raw';
import like from '@/assets/images/icon_gray_follow_empty_s.svg?raw';
import css from './post_card.module.css';

interface Props {
  post: ImgtItemModel;
  onTap: (post: ImgtItemModel) => void;
}

/** A post in a list: its author, text and pictures, with buttons to like and comment. */
export const PostCard = observer(function PostCard({ post, onTap }: Props) {
  const { publisherUser, reaction } = post;
  const openComments = () =>
    showCommentSheetDialog({ kind: contentKind.imageText, postId: post.id, type: 'notOp' });
  return (
    <article className={css.card}>
      <UserAvatar user={publisherUser} size={45} />
      <div className="grow">
        <header className={css.who}>
          <p className="grow">
            <b className="cut">{publisherUser?.nickName}</b>
            <span className={`cut ${css.meta}`}>
              <Icon svg={person} color="currentColor" />
              {metaText(post.time)}
            </span>
          </p>
          {publisherUser?.userId !== TokenService.userId && (
            <FollowBtn publisherUser={publisherUser} width={66} />
          )}
        </header>
        <PostText text={post.displayText} onTap={() => onTap(post)} />
        {post.imagesList.length > 0 && (
          <div className={css.pictures}>
            <button
              type="button"
              aria-label={`查看${post.imagesList.length}张图片`}
              onClick={() => onTap(post)}
            >
              {post.imagesList.map((url) => (
                <NetImage key={url} url={url} width={121} height={121} />
              ))}
            </button>
          </div>
        )}
        <footer className={`num ${css.acts}`}>
          <button type="button" aria-pressed={reaction.isLiked} onClick={reaction.toggleLike}>
            <Icon svg={reaction.isLiked ? liked : like} label="喜欢" />
            {String(reaction.likeCount)}
          </button>
          <button type="button" onClick={openComments}>
            <Icon svg={comment} label="评论" />
            {String(reaction.commentCount)}
          </button>
        </footer>
      </div>
    </article>
  );
});

/** `time` is either the distance to where the post was written or its age. Only the distance is shown. */
const metaText = (time: string) => (/m|距离/.test(time) ? time.trim() : '近期发布');

/** Shows three lines of the text, and all of it after a tap on 全文. */
function PostText({ text, onTap }: { text: string; onTap: () => void }) {
  const words = useRef<HTMLSpanElement>(null);
  const [isLong, setLong] = useState(false);
  const [isOpen, setOpen] = useState(false);
  useLayoutEffect(() => {
    const { scrollHeight = 0, clientHeight = 0 } = words.current ?? {};
    setLong(scrollHeight > clientHeight + 1);
  }, []);
  return (
    <div className={css.text}>
      <button type="button" className="reach" onClick={onTap}>
        <span ref={words} data-open={isOpen}>
          {text}
        </span>
      </button>
      {isLong && (
        <button type="button" className="reach teal" onClick={() => setOpen(!isOpen)}>
          {isOpen ? '收起' : '全文'}
        </button>
      )}
    </div>
  );
}
