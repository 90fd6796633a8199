import { BehaviorReporter } from '@/app/core/utils/behavior_reporter';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { asMap, type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { type PostType, postTypes } from '@/app/data/models/post_types';
import { messageOr, type ResponseModel, withRows } from '@/app/data/models/response_model';

interface PostFilter {
  type?: PostType;
  userId?: Int64;
  title?: string;
}

const getPosts = async (path: string, queryParameters: Json) =>
  withRows(await DioHttp.get(path, { queryParameters }), ImgtItemModel);

const asCards = ({ rows, total }: ResponseModel<ImgtItemModel[]> & { rows: ImgtItemModel[] }) => ({
  rows: rows.map(ImgtItemModel.itemToCardModel),
  total,
});

/** Posts and videos, the latest first. */
export const getImgtList = (pageNum: number, pageSize: number, filter: PostFilter = {}) =>
  getPosts('community/posts/list2', { pageNum, pageSize, ...filter });

export const getImgtCardList = async (pageNum: number, pageSize: number, filter: PostFilter) =>
  asCards(await getImgtList(pageNum, pageSize, filter));

export const getRecommendCardList = async (pageNum: number, pageSize: number) =>
  asCards(await getPosts('community/recommend/list', { pageNum, pageSize }));

/** A resident's favourites as complete posts. `getMyVideosFavorites` returns them for tiles. */
export const getMyFollowFavorites = (pageNum: number, userId: Int64) =>
  getPosts('community/my/videos/favorites', { pageNum, pageSize: 15, userId });

export async function getImgtDetail(id: Int64): Promise<ImgtItemModel> {
  const { data, msg } = requireSignIn(await DioHttp.get(`community/posts/${id}`));
  if (!isMap(data)) throw new Failure(messageOr(msg, '内容不存在或已删除'));
  return ImgtItemModel.fromJson(data);
}

/** The defaults of a new post. The server expects the whole record, including the fields that it fills in itself. */
const fresh = {
  createTime: '',
  createdAt: '',
  time: '',
  id: 0,
  viewCount: 0,
  likeCount: 0,
  commentCount: 0,
  favoriteCount: 0,
  shareCount: 0,
  like: 0,
  favorites: 0,
  allowDownload: 1,
  allowShare: 1,
  allowComment: 1,
  contentType: 1,
  commentScope: 1,
  blockList: '',
  province: '',
  city: '',
  district: '',
  street: '',
  address: '',
  poiName: '',
  adCode: '',
  publisherUser: null,
};

export interface NewPost {
  type: PostType;
  userId: Int64;
  title: string;
  description: string;
  /** Several addresses are joined by commas, like the values of every field that can have several. */
  mediaUrl: string;
  coverUrl: string;
  categoryName: string;
  domainCategory: number;
  visibility: number;
  showLocation: 0 | 1;
}

export async function publishImgt(post: NewPost & Json) {
  const reply = await DioHttp.post('community/posts', {
    data: { ...fresh, ...post },
    extra: { loading: true },
  });
  BehaviorReporter.instance.reportCurrentAction(
    post.type === postTypes.film ? '发布视频' : '发布图文',
    'publish',
    {
      targetId: String(asMap(reply.data).id ?? fresh.id),
      targetName: post.title,
    },
  );
  return reply;
}
