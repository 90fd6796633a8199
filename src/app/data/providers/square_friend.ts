import { DioHttp } from '@/app/core/utils/dio_http';
import { asMaps } from '@/app/core/utils/json_value';
import { MyFriend } from '@/app/data/models/my_friend';

export async function getSquareFriendList() {
  const reply = await DioHttp.get('im/friend/list');
  return { ...reply, rows: asMaps(reply.rows ?? reply.data).map(MyFriend.fromJson), data: undefined };
}
