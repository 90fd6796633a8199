import { services } from '@/app/core/services';
import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { DioHttp } from '@/app/core/utils/dio_http';
import { asMap, type Int64, type Json } from '@/app/core/utils/json_value';
import { type CommentAnswer, CommentModel } from '@/app/data/models/comment_model';
import { withData } from '@/app/data/models/response_model';
import { AppLocationService } from '@/app/data/services/app_location_service';
import { TokenService } from '@/app/data/services/token_service';
import type { ContentKind } from './like';

/** The threads under a post or listing, the latest first, each with its answers. */
export async function getCommentList(pageNum: number, pageSize: number, typeId: ContentKind, postId: Int64) {
  const queryParameters = { typeId, postId, pageNum, pageSize, parentId: 0 };
  return withData(await DioHttp.get('community/comments/list', { queryParameters }), CommentModel);
}

interface NewComment {
  typeId: ContentKind;
  postId: Int64;
  content: string;
  userId: Int64;
  /** For replies: the comment replied to, the first comment of its thread, and the name of the person replied to. */
  parentId?: Int64;
  topId?: Int64;
  parentName?: string;
}

/** Resolves with the server's message and, if the response contains an id for it, the new comment. */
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
  // Lists return the author and the time with each comment; this response may not.
  const own = { commenter: TokenService.to.userInfo, time: '刚刚' };
  const known = Object.fromEntries(Object.entries(kept).filter(([, value]) => value !== null));
  const comment = kept.commentsId ? CommentModel.fromJson({ ...sent, ...own, ...known }) : undefined;
  return { msg: reply.msg, comment };
}

/** Reports a comment to the estate's staff. The server expects the whole record, with `report` filled in. */
export const editComment = (comment: CommentAnswer | CommentModel) =>
  DioHttp.put('community/comments', {
    data: { ...toJson(comment), report: '该评论已被举报' },
    extra: { loading: true },
  });

function toJson(comment: CommentAnswer | CommentModel): Json {
  const { createdAt, poiName, content, parentId, topId, parentName, userId, commentsId, time, report } =
    comment;
  const { userId: ownerId, ...person } = comment.writer;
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
    report,
  };
}
