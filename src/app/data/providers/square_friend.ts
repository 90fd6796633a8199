import { getWholeList } from '@/app/core/utils/get_whole_list';
import { MyFriend } from '@/app/data/models/my_friend';
import { withRows } from '@/app/data/models/response_model';

export const getSquareFriendList = async () => withRows(await getWholeList('im/friend/list'), MyFriend);
