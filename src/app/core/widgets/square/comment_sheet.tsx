import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { nav } from '@/app/core/navigation/navigator';
import type { Int64 } from '@/app/core/utils/json_value';
import type { ContentKind } from '@/app/data/providers/like';
import { reactions } from '@/app/data/services/reactions';
import flag from '@/assets/images/icon_gray_flag.svg?raw';
import { Icon } from '../icon';
import { ScrollView } from '../scroll_view';
import { BottomSend, openInputSheet } from './bottom_send';
import { CommentSheetList } from './comment_sheet_list';
import { Comments } from './comments';
import css from './comments.module.css';

interface Commented {
  kind: ContentKind;
  postId: Int64;
  /** The kind of `BottomSend` below the comments. */
  type: 'notOp' | 'simple';
}

/** Opens the comments of a post over the page that shows it. */
export const showCommentSheetDialog = (commented: Commented) =>
  nav.sheet(() => <CommentSheet {...commented} />);

const CommentSheet = observer(function CommentSheet({ kind, postId, type }: Commented) {
  const [comments] = useState(() => Comments.of(kind, postId));
  return (
    <div className={css.sheet}>
      <h2 className="num">{comments.list.isLoaded ? `${comments.total}条评论` : '评论'}</h2>
      <p className={css.tip}>
        <Icon svg={flag} />
        长按评论可进行举报
      </p>
      <ScrollView className={css.list}>
        <CommentSheetList comments={comments} onReply={() => openInputSheet(comments)} />
      </ScrollView>
      <BottomSend comments={comments} type={type} about={reactions.of(kind, postId)} />
    </div>
  );
});
