import { services } from '@/app/core/services';
import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, type Int64, type Json } from '@/app/core/utils/json_value';
import { type CommentAnswer, CommentModel } from '@/app/data/models/comment_model';
import { withRows } from '@/app/data/models/response_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { TokenService } from '@/app/data/services/token_service';
import type { ContentKind } from './like';

/** The threads under a post or listing, the latest first, each with its answers. */
export async function getCommentList(pageNum: number, pageSize: number, typeId: ContentKind, postId: Int64) {
  const queryParameters = { typeId, postId, pageNum, pageSize, parentId: 0 };
  const reply = await DioHttp.get('community/comments/list', { queryParameters });
  return withRows({ ...reply, rows: reply.data ?? reply.rows }, CommentModel);
}

interface NewComment {
  typeId: ContentKind;
  postId: Int64;
  content: string;
  userId: Int64;
  /** The comment that it answers, the top of that one's thread, and whom the answer is for. */
  parentId?: Int64;
  topId?: Int64;
  parentName?: string;
}

/** Completes with the comment as it stands in lists, where the server says which one it is now. */
export async function postComment(written: NewComment) {
  const { typeId, postId, content, userId, parentId = 0, topId = 0, parentName = '' } = written;
  const poiName = services.maybe(AppLocationService)?.knownLocation?.province.trim();
  const sent = {
    typeId,
    postId,
    parentId,
    topId,
    parentName,
    userId: String(userId),
    content,
    ...(poiName && { poiName }),
  };
  const reply = await DioHttp.post('community/comments', { data: sent });
  const category = parentId > 0 ? '回复评论' : '发表评论';
  BehaviorReporter.instance.reportCurrentAction(category, 'click', { targetId: String(postId) });
  const kept = asMap(reply.data);
  // Only lists tell of everybody who they are.
  const own = { commenter: TokenService.to.userInfo, time: '刚刚' };
  const known = Object.fromEntries(Object.entries(kept).filter(([, value]) => value !== null));
  const comment = kept.commentsId ? CommentModel.fromJson({ ...sent, ...own, ...known }) : undefined;
  return { msg: reply.msg, comment };
}

/** Tells the estate's staff about a comment. The server takes it as a change of the whole record. */
export const editComment = (comment: CommentAnswer | CommentModel) =>
  DioHttp.put('community/comments', {
    data: { ...toJson(comment), report: '该评论已被举报' },
    extra: { loading: true },
  });

function toJson(comment: CommentAnswer | CommentModel): Json {
  const { createdAt, poiName, content, parentId, topId, parentName, userId, commentsId, time } = comment;
  const { userId: ownerId, ...person } = comment.commenter;
  const { likeCount, isLiked, isDisliked } = comment.reaction;
  const answers = 'childComments' in comment ? comment.childComments : [];
  return {
    createdAt,
    poiName,
    commenter: { ownerId, ...person },
    content,
    likeCount,
    parentId,
    topId,
    parentName,
    userId,
    commentsId,
    time,
    childComments: answers.length > 0 ? answers.map(toJson) : null,
    like: isLiked ? 1 : 0,
    noLike: isDisliked ? 1 : 0,
    report: '',
  };
}
