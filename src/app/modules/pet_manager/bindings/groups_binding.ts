import { page } from '@/app/core/navigation/entry';
import { GroupCreateController } from '../controllers/group_create_controller';
import { GroupCreateInfoController } from '../controllers/group_create_info_controller';
import { GroupSettingsController } from '../controllers/group_settings_controller';
import type { ChatArgs } from '../data/chat_peer';
import type { PetContactItem } from '../data/pet_chat_models';
import {
  PetManagerGroupCreateInfoView,
  PetManagerGroupCreateView,
  PetManagerGroupSettingsView,
} from '../views/groups_view';
import { startPetManager } from './start_pet_manager';

declare global {
  interface PageTypes {
    '/pet-manager/group-create-info': { args?: { selected_friends: PetContactItem[] }; result: undefined };
    '/pet-manager/group-settings': {
      args: ChatArgs;
      /** What has become of the group: a new name, or the resident has left it. */
      result: { chatName?: string; removed?: true };
    };
  }
}

export const groupCreate = page(PetManagerGroupCreateView, (entry) => {
  startPetManager();
  entry.put(GroupCreateController);
});
export const groupCreateInfo = page(PetManagerGroupCreateInfoView, (entry) => {
  startPetManager();
  entry.put(GroupCreateInfoController);
});
export const groupSettings = page(PetManagerGroupSettingsView, (entry) => {
  startPetManager();
  entry.put(GroupSettingsController);
});
