import { DioHttp } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, isMap, type Json } from '@/app/core/utils/json_value';
import { ImgtItemModel } from '@/app/data/models/imgt_item_model';
import { type ResponseModel, withRows } from '@/app/data/models/response_model';

interface PostFilter {
  /** 1 image-text posts, 2 videos. */
  type?: 1 | 2;
  userId?: Int64;
  title?: string;
}

const getPosts = async (path: string, queryParameters: Json) =>
  withRows(await DioHttp.get(path, { queryParameters }), ImgtItemModel);

const asCards = ({ rows, total }: ResponseModel<ImgtItemModel[]> & { rows: ImgtItemModel[] }) => ({
  rows: rows.map(ImgtItemModel.toCard),
  total,
});

/** Posts and videos, the latest first. */
export const getImgtList = (pageNum: number, pageSize: number, filter: PostFilter = {}) =>
  getPosts('community/posts/list2', { pageNum, pageSize, ...filter });

export const getImgtCardList = async (pageNum: number, pageSize: number, filter: PostFilter) =>
  asCards(await getImgtList(pageNum, pageSize, filter));

export const getRecommendCardList = async (pageNum: number, pageSize: number) =>
  asCards(await getPosts('community/recommend/list', { pageNum, pageSize }));

export const getMyFollowFavorites = (pageNum: number, userId: Int64) =>
  getPosts('community/my/videos/favorites', { pageNum, pageSize: 15, userId });

export async function getImgtDetail(id: Int64): Promise<ImgtItemModel> {
  const { data, msg } = await DioHttp.get(`community/posts/${id}`);
  if (!isMap(data)) throw new Failure(msg || '内容不存在或已删除');
  return ImgtItemModel.fromJson(data);
}
