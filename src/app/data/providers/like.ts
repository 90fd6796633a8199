import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import type { Int64 } from '@/app/core/utils/json_value';

/** The server's type numbers of everything that can be liked or added to the favourites. */
export const contentKind = { imageText: 1, video: 2, oddJob: 3, house: 4, usedItem: 5, comment: 6 } as const;
export type ContentKind = (typeof contentKind)[keyof typeof contentKind];

const report = (category: string, event: string, postId: Int64) =>
  BehaviorReporter.instance.reportCurrentAction(category, event, { targetId: String(postId) });

/** Toggles a like: every call flips it on the server. The same goes for `doCollect` and `doDislike`. */
export async function doLike(postId: Int64, typeId: ContentKind, userId: Int64) {
  const reply = await DioHttp.post('community/likes/like', { queryParameters: { typeId, postId, userId } });
  report('点赞操作', 'like', postId);
  return reply;
}

export async function doCollect(postId: Int64, typeId: ContentKind, userId: Int64) {
  const reply = await DioHttp.post('community/favorites/addOrDelFavorites', {
    data: { typeId, postId, userId },
  });
  report('收藏操作', 'collect', postId);
  return reply;
}

const isInList =
  (path: string) =>
  async (postId: Int64, typeId: ContentKind, userId: Int64): Promise<boolean> => {
    const { rows } = requireSignIn(await DioHttp.get(path, { queryParameters: { typeId, postId, userId } }));
    return Array.isArray(rows) && rows.length > 0;
  };

/** Asks the server whether the resident has liked the content, or has it in their favourites. */
export const getLike = isInList('community/likes/list');
export const getCollect = isInList('community/favorites/list');

export const doDislike = (commentId: Int64, userId: Int64) =>
  DioHttp.post('community/nolike', { data: { typeId: contentKind.comment, postId: commentId, userId } });
