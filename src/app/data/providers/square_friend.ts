import { DioHttp } from '@/app/core/utils/dio_http';
import { MyFriend } from '@/app/data/models/my_friend';
import { withRows } from '@/app/data/models/response_model';

export const getSquareFriendList = async () => withRows(await DioHttp.get('im/friend/list'), MyFriend);
