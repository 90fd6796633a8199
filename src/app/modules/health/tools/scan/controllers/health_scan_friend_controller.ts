import { makeAutoObservable } from 'mobx';
import type { Controller, Entry } from '@/app/core/navigation/entry';
import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { type Int64, JsonValue } from '@/app/core/utils/json_value';
import { Loaded } from '@/app/core/utils/loaded';
import { once } from '@/app/core/utils/once';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { toast } from '@/app/core/widgets/toast';
import { getHealthArchiveDetail } from '@/app/data/providers/health';
import { addImFriend } from '@/app/data/providers/user';
import { DictionaryService } from '@/app/data/services/dictionary_service';
import { TokenService } from '@/app/data/services/token_service';

/** The person whose card was scanned. The resident can send them a friend request. */
export class HealthScanFriendController implements Controller {
  readonly person = new Loaded(async () => {
    if (this.fileId <= 0) throw new Failure('二维码无效');
    return getHealthArchiveDetail(this.fileId);
  });
  private readonly fileId: Int64;

  constructor(private readonly entry: Entry<'/health/scan/friend'>) {
    this.fileId = JsonValue.intValue(entry.args?.fileId);
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onInit() {
    this.person.open();
  }

  /** Whether the resident has scanned their own card. They see it as others do. */
  get isOwn() {
    return this.person.value?.userId === TokenService.userId;
  }

  get displayName() {
    return this.person.value?.name || '用户';
  }

  get displaySexAge() {
    const { sex = '', currentAge = 0 } = this.person.value ?? {};
    const age = currentAge > 0 ? `${currentAge}岁` : '';
    return [DictionaryService.to.getLabel('sys_user_sex', sex), age].filter(Boolean).join(' ');
  }

  get displayArea() {
    const { area, addr } = this.person.value ?? {};
    return [area, addr].filter(Boolean).join(' ');
  }

  async showAddFriendDialog() {
    const message = `确认添加${this.displayName}为好友？`;
    if (await askConfirm({ title: '申请添加好友', message })) await this.addFriend();
  }

  addFriend = once(async () => {
    const userId = this.person.value?.userId ?? 0;
    if (userId <= 0) throw new Failure('用户信息缺失');
    await addImFriend(userId);
    toast('好友申请已发送');
    if (this.entry.isOpen) nav.popUntil('/main/tab', { orFirst: true });
  });
}
