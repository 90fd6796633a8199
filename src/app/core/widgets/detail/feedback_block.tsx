import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import type { CommentModel } from '@/app/data/models/comment_model';
import type { Reaction } from '@/app/data/services/reactions';
import type { TextController } from '../element/text_controller';
import { UserAvatar } from '../user/user_avatar';
import css from './feedback_block.module.css';
import { FeedbackInputSheet } from './feedback_input_sheet';

interface Props {
  /** The listing's reactions. Their `commentCount` also counts messages that aren't in `comments`. */
  about: Reaction;
  comments: CommentModel[];
  /** The message being written. The page owns it, so an unsent text is still there when the sheet opens again. */
  controller: TextController;
  /** Posts a message, and then empties the controller. */
  onSend: (text: string) => Promise<unknown>;
  /** Shown after the messages, such as a `RetryLine`. */
  children?: ReactNode;
}

/** The message board under a listing. */
export const FeedbackBlock = observer(function FeedbackBlock(props: Props) {
  const { about, comments, controller, onSend, children } = props;
  const write = () =>
    nav.sheet((close) => <FeedbackInputSheet controller={controller} onSend={onSend} close={close} />);
  return (
    <section className={css.board}>
      <h3>留言({String(about.commentCount)})</h3>
      {comments.map((comment) => (
        <article key={String(comment.commentsId)}>
          <UserAvatar user={comment.commenter} />
          <div>
            <header>
              <b className="cut">{comment.commenter.nickName}</b>
              <time>{comment.time}</time>
              <span className="cut">{comment.poiName}</span>
            </header>
            <p>{comment.content}</p>
          </div>
        </article>
      ))}
      <div>{children}</div>
      <button type="button" className="press cut" data-draft={controller.text !== ''} onClick={write}>
        {controller.text || '我要留言…'}
      </button>
    </section>
  );
});
