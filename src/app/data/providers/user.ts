import { DioHttp } from '@/app/core/utils/dio_http';
import type { Int64, Json } from '@/app/core/utils/json_value';
import { withRows } from '@/app/data/models/response_model';
import { Author } from '@/app/data/models/user_info_model';

export async function updateUserProfile(data: Json) {
  await DioHttp.put('system/user/profile', { data, extra: { loading: true } });
}

/** Finds residents, by "nickName" for example. */
export async function getUserList(pageNum: number, filter: Json = {}) {
  const queryParameters = { pageNum, pageSize: 15, ...filter };
  return withRows(await DioHttp.get('system/user/list2', { queryParameters }), Author);
}

export async function addImFriend(friendId: Int64) {
  await DioHttp.post('im/friend/add', { queryParameters: { friendId } });
}
