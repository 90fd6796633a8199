import { observer } from 'mobx-react-lite';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import type { CommentAnswer, CommentModel } from '@/app/data/models/comment_model';
import arrow from '@/assets/images/arrow_down.svg?raw';
import liked from '@/assets/images/collect_blue_fill.svg?raw';
import disliked from '@/assets/images/icon_dislike_fill.svg?raw';
import dislike from '@/assets/images/icon_gray_dislike_empty.svg?raw';
import like from '@/assets/images/icon_gray_follow_empty_s.svg?raw';
import { Icon } from '../icon';
import { InfiniteList } from '../infinite_list';
import { EmptyState } from '../states';
import { useLongPress } from '../use_long_press';
import { UserAvatar } from '../user/user_avatar';
import type { Comments } from './comments';
import css from './comments.module.css';

interface Props {
  comments: Comments;
  /** Called after a tap on "回复", to open the sheet for writing. */
  onReply: () => void;
}

const end = '已加载全部数据';

/** The comments of a post with their replies. It doesn't scroll by itself, but with the view around it. */
export const CommentSheetList = observer(function CommentSheetList({ comments, onReply }: Props) {
  return (
    <InfiniteList
      list={comments.list}
      columns={1}
      gap={0}
      empty={<EmptyState text={end} />}
      endText={end}
      itemBuilder={(thread) => <Thread thread={thread} comments={comments} onReply={onReply} />}
    />
  );
});

const Thread = observer(function Thread({ thread, ...shared }: Props & { thread: CommentModel }) {
  const { comments } = shared;
  const isOpen = comments.unfolded.has(thread.commentsId);
  const [first, ...others] = thread.childComments;
  return (
    <section className={css.thread}>
      <Comment comment={thread} thread={thread} {...shared} />
      {first && (
        <div className={css.answers}>
          <Comment comment={first} thread={thread} {...shared} />
          {others.length > 0 && (
            <>
              <div className={css.fold} data-open={isOpen} inert={!isOpen}>
                <div>
                  {others.map((answer) => (
                    <Comment key={String(answer.commentsId)} comment={answer} thread={thread} {...shared} />
                  ))}
                </div>
              </div>
              <button
                type="button"
                className={`reach num ${css.unfold}`}
                aria-expanded={isOpen}
                onClick={() => comments.toggleThread(thread)}
              >
                {isOpen ? '收起回复' : `共${thread.childComments.length}条回复`}
                <Icon svg={arrow} color="currentColor" />
              </button>
            </>
          )}
        </div>
      )}
    </section>
  );
});

interface CommentProps extends Props {
  comment: CommentAnswer;
  thread: CommentModel;
}

const Comment = observer(function Comment({ comment, thread, comments, onReply }: CommentProps) {
  const { commenter, reaction, parentName } = comment;
  const hold = useLongPress(undefined, () => comments.report(comment));
  const reply = () => {
    comments.answer(comment, thread);
    onReply();
  };
  return (
    <article className={css.comment} {...hold}>
      <UserAvatar user={commenter} size={comment.parentId ? 20 : undefined} />
      <div className="grow">
        <p className={`cut ${css.name}`}>{commenter.nickName}</p>
        <p className={css.text}>
          {comment.parentId !== 0 && parentName && (
            <>
              回复 <span>{`${maskPhoneNumber(parentName)}:`}</span>
            </>
          )}
          {comment.content}
        </p>
        <footer>
          <time>{comment.time}</time>
          <span className="cut">{comment.poiName}</span>
          <button type="button" className={`reach ${css.reply}`} onClick={reply}>
            回复
          </button>
          <button
            type="button"
            className={css.react}
            aria-label="喜欢"
            aria-pressed={reaction.isLiked}
            onClick={reaction.toggleLike}
          >
            <Icon svg={reaction.isLiked ? liked : like} />
          </button>
          <button
            type="button"
            className={css.react}
            aria-label="不喜欢"
            aria-pressed={reaction.isDisliked}
            onClick={reaction.toggleDislike}
          >
            <Icon svg={reaction.isDisliked ? disliked : dislike} />
          </button>
        </footer>
      </div>
    </article>
  );
});
