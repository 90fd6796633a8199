import { DioHttp, requireSignIn } from './dio_http';
import type { Json } from './json_value';
import { wholeList } from './whole_list';

/**
 * Requests a list that has no pages. The server may still send only its first ten rows: if `total` says that there are
 * more, the whole list is loaded page by page.
 */
export async function getWholeList(path: string, queryParameters: Json = {}) {
  const get = async (page: Json = {}) =>
    requireSignIn(await DioHttp.get<unknown[]>(path, { queryParameters: { ...queryParameters, ...page } }));
  const reply = await get();
  if (!Array.isArray(reply.rows) || reply.rows.length >= reply.total) return reply;
  return { ...reply, rows: await wholeList((pageNum, pageSize) => get({ pageNum, pageSize })) };
}
