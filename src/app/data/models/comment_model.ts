import { asMap, type Int64, type Json } from '@/app/core/utils/json_value';
import {
  countRule,
  intRule,
  listOf,
  type Model,
  model,
  type Reader,
  textRule,
} from '@/app/core/utils/readers';
import { contentKind } from '@/app/data/providers/like';
import { type Reaction, reactions } from '@/app/data/services/reactions';
import { Author, UserInfoModel } from './user_info_model';

const text = textRule();
const count = countRule();

const fields = {
  commentsId: intRule()('commentsId'),
  /** The comment that this one answers, and the first comment of the thread. Both are 0 in that first comment. */
  parentId: intRule()('parentId'),
  topId: intRule()('topId'),
  /**
   * Name of the person who is answered; empty when residents answer their own comment. Only the view masks phone numbers,
   * because reporting a comment writes this back to the server.
   */
  parentName: text('parentName'),
  userId: intRule()('userId'),
  commenter: (json: Json) => Author.fromJson(asMap(json.commenter)),
  /** The `commenter` with the unmasked name, which reporting a comment writes back, too. */
  writer: (json: Json) => UserInfoModel.fromJson(asMap(json.commenter)),
  createdAt: text('createdAt'),
  /** For display, as "3小时前". */
  time: text('time'),
  poiName: text('poiName'),
  content: text('content'),
  /** Filled in if somebody has reported the comment. */
  report: text('report'),
};

const derived = {
  commentsId: 0 as Int64,
  /** Key of the comment in lists. */
  get id() {
    return this.commentsId;
  },
  get reaction(): Reaction {
    return reactions.of(contentKind.comment, this.commentsId);
  },
};

/** Also updates the comment's `reaction`, which all its views share. */
const withReaction =
  <T extends { reaction: Reaction }>(read: Reader<T>) =>
  (json: unknown): T => {
    const map = asMap(json);
    const comment = read(map);
    const flag = (key: string) => count(key)(map) === 1;
    const likeCount = count('likeCount')(map);
    comment.reaction.fill({ isLiked: flag('like'), isDisliked: flag('noLike'), likeCount });
    return comment;
  };

const answer = model(fields, derived);
const thread = model(
  {
    ...fields,
    /** The answers, oldest first. Answers have no `childComments` themselves. */
    childComments: listOf('childComments', { fromJson: withReaction(answer.fromJson) }),
  },
  derived,
);

/** An answer to a comment. */
export type CommentAnswer = Model<typeof answer>;
/** A comment on a post or listing, with its answers. */
export const CommentModel = { ...thread, fromJson: withReaction(thread.fromJson) };
export type CommentModel = Model<typeof thread>;
