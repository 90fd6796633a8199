import type { UserInfoModel } from '@/app/data/models/user_info_model';
import { TokenService } from '@/app/data/services/token_service';
import { toast } from '../widgets/toast';
import { nav } from './navigator';

type Person = Pick<UserInfoModel, 'userId' | 'nickName' | 'avatar'>;

/** Opens the private chat with a resident, for every "聊一聊" button. */
export async function openChat({ userId, nickName, avatar }: Person) {
  if (!userId) return toast('用户信息异常');
  if (userId === TokenService.userId) return toast('不能给自己发消息');
  await nav.push('/pet-manager/private-chat', { userId: String(userId), name: nickName, avatar });
}
