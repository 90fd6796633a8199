import { makeAutoObservable, observableRef } from 'mobx';
import { Loaded } from '@/app/core/utils/loaded';
import { isPhoneNumber, typedPhoneNumber } from '@/app/core/utils/phone_number';
import { askConfirm } from '@/app/core/widgets/confirm_dialog';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import type { PetContactItem } from '../data/pet_chat_models';
import { PetManagerApi } from '../data/pet_manager_api';
import type { PetContacts } from './pet_contacts';

/** Finds people by phone number or nickname and asks them to become friends. */
export class PetManagerAddFriendController {
  readonly keyword = new TextController();
  /** The people found; missing until the first search. */
  results?: Loaded<PetContactItem[]> = undefined;

  constructor() {
    makeAutoObservable(this, { results: observableRef }, { autoBind: true });
  }

  search() {
    const text = this.keyword.text.trim();
    if (!text) return toast('请输入手机号或昵称');
    // Pasted phone numbers may have blanks or +86, which the server wouldn't find.
    const phone = typedPhoneNumber(text);
    const keyword = isPhoneNumber(phone) ? phone : text;
    this.results = new Loaded(() => PetManagerApi.searchUsers(keyword));
  }

  async add(person: PetContactItem, contacts: PetContacts) {
    if (await askConfirm({ message: '确认添加好友并发送好友添加申请？' }))
      await contacts.requestFriend(person.id);
  }
}
