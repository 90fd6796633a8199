import { makeAutoObservable, observable } from 'mobx';
import type { Entry } from '@/app/core/navigation/entry';
import { Loaded } from '@/app/core/utils/loaded';
import { maskPhoneNumber } from '@/app/core/utils/phone_number';
import { toastMissing } from '@/app/core/utils/toast_missing';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { toast } from '@/app/core/widgets/toast';
import type { PetContactItem } from '../data/pet_chat_models';
import { PetManagerApi } from '../data/pet_manager_api';

export const friendName = ({ name, subtitle }: PetContactItem) =>
  name || maskPhoneNumber(subtitle) || '未命名好友';

/** Selects the members of a new group. */
export class GroupCreateController {
  readonly friends = new Loaded(PetManagerApi.fetchFriends);
  readonly keyword = new TextController();
  /** Ids; a search hides friends, but keeps them chosen. */
  readonly chosen = observable.set<string>();

  constructor(private readonly entry: Entry) {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get shown(): PetContactItem[] {
    const word = this.keyword.text.trim().toLowerCase();
    return (this.friends.value ?? []).filter((friend) =>
      `${friendName(friend)}\n${friend.subtitle}`.toLowerCase().includes(word),
    );
  }

  get isAllChosen(): boolean {
    return this.shown.length > 0 && this.shown.every(({ id }) => this.chosen.has(id));
  }

  toggle({ id }: PetContactItem) {
    if (!this.chosen.delete(id)) this.chosen.add(id);
  }

  toggleAll() {
    if (!this.friends.value) return toastMissing(this.friends, '好友列表');
    const isAllChosen = this.isAllChosen;
    for (const { id } of this.shown) {
      if (isAllChosen) this.chosen.delete(id);
      else this.chosen.add(id);
    }
  }

  goOn() {
    const members = (this.friends.value ?? []).filter(({ id }) => this.chosen.has(id));
    if (members.length === 0) return toast('请至少选择一位好友');
    this.entry.replace('/pet-manager/group-create-info', { selected_friends: members });
  }
}
