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
import { Author } from './user_info_model';

const text = textRule();
const count = countRule();

const fields = {
  commentsId: intRule()('commentsId'),
  /** The comment that this one answers, and the one on top of their thread; 0 for that one itself. */
  parentId: intRule()('parentId'),
  topId: intRule()('topId'),
  /** Whom it answers; empty where that goes without saying. */
  parentName: text('parentName'),
  userId: intRule()('userId'),
  commenter: (json: Json) => Author.fromJson(asMap(json.commenter)),
  createdAt: text('createdAt'),
  /** For display, as "3小时前". */
  time: text('time'),
  poiName: text('poiName'),
  content: text('content'),
};

const derived = {
  commentsId: 0 as Int64,
  /** By which lists tell their rows apart. */
  get id() {
    return this.commentsId;
  },
  get reaction(): Reaction {
    return reactions.of(contentKind.comment, this.commentsId);
  },
};

/** Fills what all places share about a comment. */
const filling =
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
    /** What was answered to it, the oldest first. Answers have none of their own. */
    childComments: listOf('childComments', { fromJson: filling(answer.fromJson) }),
  },
  derived,
);

/** What was written under a comment. */
export type CommentAnswer = Model<typeof answer>;
/** A message under a post or a listing. */
export const CommentModel = { ...thread, fromJson: filling(thread.fromJson) };
export type CommentModel = Model<typeof thread>;
